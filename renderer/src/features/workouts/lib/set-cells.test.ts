/*
 * Runs typed text through the cells of the set table and checks what a set then stores. The cases
 * cover number formats, units and refused entries, tempo left by another app, the rest-pause
 * draft, and the row that follows the last one.
 */
import { resolveMetricFields } from '@shared/training/metric-schema';
import { serializeSetPrescription } from '@shared/training/set-prescription';
import { expect, it } from 'vitest';
import { readRawConfig } from './rest-pause-draft';
import {
  nextRow,
  tempoText,
  toSetColumn,
  withMetricOf,
  withNumberText,
  withTempoText,
} from './set-cells';

// `null` means that the text was refused, `{}` that an empty cell cleared the target. 225 in
// imperial is stored as about 102.058 kg, and 4,5 minutes of an interval as 4.5 × 60 = 270
// seconds. A pace of 5,30 is 5 × 60 + 30 = 330.
it.each([
  ['weight', '82,5', 'set', 'metric', { weight_kg: 82.5 }],
  ['weight', '225', 'set', 'imperial', { weight_kg: expect.closeTo(102.058, 3) }],
  ['distance', '1.500', 'set', 'metric', { distance_m: 1500 }],
  ['weight', '8o', 'set', 'metric', null],
  ['weight', '-5', 'set', 'metric', null],
  ['rpe', '11', 'set', 'metric', null],
  ['duration', '4,5', 'interval', 'metric', { duration_seconds: 270 }],
  ['duration', '1:20', 'interval', 'metric', { duration_seconds: 80 }],
  ['rest', '1:30', 'set', 'metric', { rest_seconds: 90 }],
  ['rest', '1,5', 'set', 'metric', null],
  ['weight', '82.5', 'set', 'metric', { weight_kg: 82.5 }],
  ['weight', '1.200', 'set', 'metric', { weight_kg: 1200 }],
  ['weight', '80 kg', 'set', 'metric', null],
  ['weight', '2x40', 'set', 'metric', null],
  ['weight', '9'.repeat(400), 'set', 'metric', null],
  ['weight', '80-85', 'set', 'metric', null],
  ['pace', '5', 'interval', 'metric', { pace: 300 }],
  ['pace', '5,30', 'interval', 'metric', { pace: 330 }],
  ['pace', '5,5', 'interval', 'metric', null],
  ['hr_zone', '4', 'interval', 'metric', { hr_zone: 4 }],
  ['hr_zone', '', 'interval', 'metric', {}],
] as const)('%s typed as "%s" in a %s, %s, stores %j', (key, text, semantics, units, stored) => {
  const [set] = resolveMetricFields({ metrics: [key] }).map((field) =>
    withNumberText({}, toSetColumn(field, semantics, units), text),
  );
  // A metric that can't be resolved gives undefined, which `toEqual` doesn't take for null, so it
  // can't pass as a refused text.
  expect(set && serializeSetPrescription(set)).toEqual(stored);
});

it("takes the level of a machine as it is, whatever the trainer's unit", () => {
  const [weight] = resolveMetricFields({ metrics: ['weight'] });
  const column = weight && toSetColumn(weight, 'set', 'imperial', 'level');
  expect(column && withNumberText({}, column, '10')).toMatchObject({ weightKg: 10 });
  expect(column).toMatchObject({ unit: '' });
});

it("shows another app's tempo, and brings it back after an entry that can't be read", () => {
  const stored = { customMetrics: { tempo: 3110 } };
  expect(tempoText(stored)).toBe('3110');
  // Typing drops the compact number from the set. What is matched below is the 3110 that
  // `withMetricOf` takes from `stored`.
  const typed = withTempoText(stored, '2');
  expect(typed && withMetricOf(typed, stored, 'tempo')).toMatchObject(stored);
});

it.each([
  ['601', ['5', '5'], 'invalidRest'],
  ['20', ['0', '5'], 'invalidTarget'],
  ['20', ['600', '401'], 'totalLimit'],
  ['20', ['8', ''], { restSeconds: 20, targetReps: [8, null] }],
  ['1:30', ['8', ''], { restSeconds: 90, targetReps: [8, null] }],
])('reads the rest %s with mini-sets %j as %j', (seconds, targets, result) => {
  // The third target lies beyond the count of 2. It is no number, so reading it would give
  // 'invalidTarget'.
  expect(readRawConfig({ seconds, count: 2, targets: [...targets, 'unused'] })).toEqual(result);
});

it('repeats the targets of the last set in a new one, but asks for no second video', () => {
  const last = { reps: 8, weightKg: 60, isAmrap: true };
  // Nothing comes from the first set, and `isAmrap` is repeated like a target.
  expect(nextRow([{ reps: 5 }, { ...last, notes: 'Langsam', videoRequired: true }])).toEqual(last);
});

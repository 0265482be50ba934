/*
 * Pins down how stored prescriptions and sets are read, edited and written back. Most cases send
 * raw JSON through a parser and its serializer and compare the result, which shows which spelling
 * wins, what is dropped and what survives untouched. The later groups cover access to metrics by
 * key, set types, superset letters and rest-pause, partly through the same round trip.
 */
import { describe, expect, it } from 'vitest';
import { parsePrescription, serializePrescription } from './prescription';
import { applyRestPauseConfig, isRestPauseConfig, readRestPauseConfig } from './rest-pause';
import { getSetFieldValue, setCarriesMetric, setFieldUpdate } from './set-metrics';
import { deserializeSetPrescription, serializeSetPrescription } from './set-prescription';
import { getSetType, SET_TYPES, setTypeUpdate } from './set-types';
import { cycleSupersetId } from './supersets';

/**
 * One full round trip, so a case shows the combined effect of reading and writing.
 */
const rewritten = (stored: unknown) => serializePrescription(parsePrescription(stored));

describe('a stored prescription', () => {
  // Unusable input must not throw. A negative count or a count given as text yields no sets, and a
  // `metrics` value that is no list is ignored.
  it.each([null, undefined, 'text', 4, [], { sets: -1 }, { sets: '3' }, { metrics: 'reps' }])(
    'reads %j as empty',
    (stored) => expect(parsePrescription(stored)).toEqual({ sets: [] }),
  );

  it('is written back byte for byte with the keys of other authors', () => {
    // Compared as text because `toEqual` ignores the order of keys. Unknown keys, a null value and
    // the extra `label` of a field all have to survive in place.
    const stored = JSON.stringify({
      notes: 'Easy',
      by_goal: { strength: 1 },
      sets: [
        { tempo: '30X0', cue: { de: 'tief' }, gone: null, reps: 8, weight_kg: 100, hr_zone: 2 },
      ],
      supersetId: 'superset-A',
      fields: [{ key: 'weight', unit: 'kg', label: 'Last' }, { key: 'reps' }],
    });
    expect(JSON.stringify(rewritten(JSON.parse(stored)))).toBe(stored);
  });

  it('expands the legacy flat shape', () => {
    // The count 2.9 is cut to two sets, each with the same `reps` and `load_pct`, while `source`
    // stays at the top. A count of 50 stops at 20.
    const set = { reps: 10, load_pct: 0.75 };
    expect(rewritten({ sets: 2.9, ...set, source: 'ai', metrics: ['reps'] })).toEqual({
      source: 'ai',
      sets: [set, set],
      metrics: ['reps'],
    });
    expect(parsePrescription({ sets: 50 }).sets).toHaveLength(20);
  });

  // The current spelling beats the old one, `fields` beats `metrics`, and entries without a usable
  // key, such as 3, are dropped. Fields that carry nothing but a key are written as plain
  // `metrics`.
  it.each([
    [{ customName: 'new', custom_name: 'old' }, { customName: 'new' }],
    [{ superset_id: 'x' }, { supersetId: 'x' }],
    [{ fields: [{ key: 'duration' }], metrics: ['reps'] }, { metrics: ['duration'] }],
    [{ metrics: [{ key: 'pace' }, 'laps', 3] }, { metrics: ['pace', 'laps'] }],
  ])('writes %j as %j', (stored, written) => {
    expect(rewritten(stored)).toEqual({ sets: [], ...written });
  });

  it.each([
    [['weight', 'rpe'], { fields: [{ key: 'weight', unit: 'kg' }, { key: 'rpe' }] }],
    [['rpe'], { metrics: ['rpe'] }],
    [[], {}],
  ])('keeps field data only for the keys %j', (metricKeys, written) => {
    // The unit of `weight` is remembered from parsing but written only while `weight` is still
    // chosen. With `rpe` alone no field data is left, so the short `metrics` form returns.
    const parsed = parsePrescription({ fields: [{ key: 'weight', unit: 'kg' }] });
    expect(serializePrescription({ ...parsed, metricKeys })).toEqual({ sets: [], ...written });
  });
});

describe('a stored set', () => {
  // A null under the current key still hides the older spelling, so `expectedRPE: 7` does not come
  // back. Flags accept text and numbers, and false ones are not written. A direct `pace` of 280
  // beats the 300 in `custom_metrics`.
  it.each([
    [
      { weightKg: 60, duration: 30, isAmrap: true },
      { weight_kg: 60, duration_seconds: 30, is_amrap: true },
    ],
    [{ expected_rpe: null, expectedRPE: 7 }, {}],
    [
      { is_dropset: 'false', is_amrap: ' TRUE ', is_failure: 1, video_required: false },
      { is_amrap: true, is_failure: true },
    ],
    [{ reps: '8', notes: '', metrics: ['reps'] }, {}],
    [
      { custom_metrics: { pace: 300, power: 200, side: 'left' }, pace: 280 },
      { pace: 280, power: 200 },
    ],
  ])('%j is written as %j', (stored, written) => {
    expect(serializeSetPrescription(deserializeSetPrescription(stored))).toEqual(written);
  });

  it('lets neither extras nor custom metrics replace a typed field', () => {
    // Precedence runs from typed fields through custom metrics to extras: `weight_kg` stays 80
    // rather than 1, and `hr_zone` becomes 3 rather than 99. Only `style` has no rival and comes
    // from the extras.
    const written = serializeSetPrescription({
      reps: 10,
      weightKg: 80,
      notes: 'slow',
      customMetrics: { hr_zone: 3, weight_kg: 1, notes: 2, power: null },
      extras: { reps: 99, hr_zone: 99, style: 'bold' },
    });
    expect(written).toEqual({ reps: 10, weight_kg: 80, notes: 'slow', hr_zone: 3, style: 'bold' });
  });
});

describe('metrics by key', () => {
  // `expected_rpe` goes before `rpe`. The key `constructor` must give null, not the member that
  // every object inherits.
  it.each([
    [{ rpe: 7.5 }, 'rpe', 7.5],
    [{ expected_rpe: 9, rpe: 6 }, 'rpe', 9],
    [{ calories: 250 }, 'calories', 250],
    [{ pace: 255 }, 'pace', 255],
    [{ pace: 255 }, 'constructor', null],
  ])('%j has %s %j', (stored, key, value) => {
    expect(getSetFieldValue(deserializeSetPrescription(stored), key)).toBe(value);
  });

  it('drops the bare twin when the slot is written', () => {
    // The bare `calories` is stored under another key than the slot's `calories_kcal`. If the
    // update left it in place, clearing the slot with null would let the old 250 show again.
    const set = deserializeSetPrescription({ calories: 250, hr_zone: 2 });
    const write = (value: number | null) =>
      serializeSetPrescription({ ...set, ...setFieldUpdate('calories', value, set) });
    expect(write(300)).toEqual({ calories_kcal: 300, hr_zone: 2 });
    expect(write(null)).toEqual({ hr_zone: 2 });
    expect(setFieldUpdate('power', 1, set)).toEqual({});
  });

  // A pause of 0 counts as a tempo, since zero is a value and not a gap.
  it.each([
    [{}, 'tempo', false],
    [{ pause_top: 0 }, 'tempo', true],
    [{ tempo: '3-1-1-0' }, 'tempo', true],
    [{ rest: 90 }, 'rest', true],
    [{ side: 'left' }, 'side', false],
  ])('%j carries %s: %j', (stored, key, carried) => {
    expect(setCarriesMetric(deserializeSetPrescription(stored), key)).toBe(carried);
  });
});

describe('set types', () => {
  // `isAmrap` is missing here because it outranks the other four and would hide their order.
  const flagged = { isWarmup: true, isFailure: true, isRestPause: true, isDropset: true };

  it('shows the strongest of several flags', () => {
    expect(getSetType({ ...flagged, isAmrap: true })).toBe('amrap');
    expect(getSetType(flagged)).toBe('dropset');
    expect(getSetType({ ...flagged, isDropset: false })).toBe('rest_pause');
    expect(getSetType({ isWarmup: true, isFailure: true })).toBe('failure');
  });

  // The update is spread over raised flags, so it has to set the others to false: merely omitting
  // them would let a stronger one win.
  it.each(SET_TYPES)('choosing %s clears the others', (type) => {
    expect(getSetType({ ...flagged, ...setTypeUpdate(type) })).toBe(type);
  });
});

// After E the cycle returns to no superset, and an unknown id such as Z ends there too.
it.each([
  [undefined, 'superset-A'],
  ['superset-A', 'superset-B'],
  ['superset-E', undefined],
  ['superset-Z', undefined],
])('cycles the superset %s to %s', (current, next) => {
  expect(cycleSupersetId(current)).toBe(next);
});

describe('rest-pause', () => {
  // Null marks a target still open and is valid. Each other case breaks one limit: the rest time,
  // too few or too many targets, or a target that is too small or too large.
  it.each([
    [20, [null, null, null], true],
    [601, [5, 5], false],
    [20, [5], false],
    [20, Array(11).fill(1), false],
    [20, [5, 0], false],
    [20, [1000, 1], false],
  ])('%i seconds with %j is valid: %j', (restSeconds, targetReps, valid) => {
    expect(isRestPauseConfig({ restSeconds, targetReps })).toBe(valid);
  });

  it('replaces the range by the sum of its targets and keeps unknown keys', () => {
    const set = deserializeSetPrescription({ reps_min: 8, rest_pause_config: { cue: 'x' } });
    const config = { restSeconds: 20, targetReps: [5, 4, 3] };
    const applied = applyRestPauseConfig(set, config);
    // The targets 5 + 4 + 3 give `reps: 12`, and `reps_min` has to go, or the set would hold both
    // a range and a sum.
    expect(serializeSetPrescription(applied)).toEqual({
      rest_pause_config: { cue: 'x', rest_seconds: 20, target_reps: [5, 4, 3] },
      reps: 12,
      is_rest_pause: true,
    });
    // `set` is read after the change, so its null also shows that the original was not modified.
    expect([readRestPauseConfig(set), readRestPauseConfig(applied)]).toEqual([null, config]);
    // With one target open there is no sum, so `reps` is null rather than 5.
    expect(applyRestPauseConfig(set, { ...config, targetReps: [5, null] }).reps).toBeNull();
  });
});

/*
 * Pins what the session review prints and draws: the wording of loads, rests and spans, superset
 * letters, the timeline model, its layout plans and the pulse lane. The helpers cast partial
 * records to the full types, so a case spells out just the fields it depends on. Times are small
 * second counts turned into ISO strings; the rest, grouping and pulse cases run them through
 * buildSessionTimeline first. The layout cases need no model and pass lane counts or spans
 * straight in.
 */
import type { SessionDetailExercise, SessionDetailSet } from '@shared/activity/activity-detail';
import { expect, it } from 'vitest';
import { buildSessionHrLane } from './hr-lane';
import {
  actualSide,
  formatDelta,
  formatDerivedLoad,
  formatRest,
  formatSpan,
  supersetLabels,
} from './session-detail-format';
import { axisTicks, planTimelineDensity, spanGeometry } from './timeline-layout';
import { buildSessionTimeline, type SessionTimelineModel } from './timeline-model';

/**
 * The metric label echoes its key, so an expected string shows which key was looked up.
 */
const WORDS = { plate: 'plates', level: 'level', metric: (key: string) => `<${key}>` };
const at = (seconds: number) => new Date(seconds * 1000).toISOString();
const setWith = (fields: Partial<SessionDetailSet>) =>
  ({
    actual_reps: null,
    actual_weight_kg: null,
    reps_variance: null,
    weight_variance_kg: null,
    effective_load_kg: null,
    ...fields,
  }) as SessionDetailSet;
/**
 * The name equals the id, so transition labels read as ids. A null time makes a set that counts
 * but has no place on the axis.
 */
const exercise = (id: string, times: (number | null)[], superset_id: string | null = null) => {
  const sets: readonly SessionDetailSet[] = times.map((time, index) =>
    setWith({ id: `${index}`, completed_at: time === null ? null : at(time) }),
  );
  return { id, name: id, superset_id, sets } as SessionDetailExercise;
};

function modelOf(
  exercises: SessionDetailExercise[],
  window?: [number, number],
): SessionTimelineModel {
  const model = buildSessionTimeline(
    exercises,
    window && { started_at: at(window[0]), completed_at: at(window[1]) },
  );
  // The builder returns a reason instead of a model when it can't form an axis. Throwing narrows
  // the union and puts that reason in the test failure.
  if ('unavailable' in model) throw new Error(model.unavailable);
  return model;
}

// The delta follows reps_variance, not the plan: 6 reps against a planned 8 with a variance of -1
// gives '-1'. An effective load of 63 kg gets '≥' as a lower bound and is left out when its basis
// is unknown.
it.each<[Partial<SessionDetailSet>, string, string | null, string | null]>([
  [{}, '—', null, null],
  [
    { actual_reps: 8, actual_weight_kg: 0, reps_variance: 0, weight_variance_kg: 0 },
    '8 × 0 kg',
    '=',
    null,
  ],
  [{ actual_reps: 6, planned_reps: 8, reps_variance: -1 }, '6 × —', '-1', null],
  [{ actual_reps: 1, reps_variance: 0, actual_metrics: { duration: 45 } }, '45s', null, null],
  [
    { actual_reps: 8, actual_weight_kg: 20, actual_metrics: { distance: 400, hr_zone: 3 } },
    '8 × 20 kg · 400 m · <hr_zone> 3',
    null,
    null,
  ],
  [
    {
      actual_weight_kg: 60.5,
      reps_variance: 2,
      weight_variance_kg: 2.5,
      effective_load_kg: 63,
      load_basis: 'lower_bound',
    },
    '— × 60,5 kg',
    '+2 / +2,5 kg',
    '≥ 63 kg',
  ],
  [{ actual_reps: 8, actual_weight_kg: 60, load_display_unit: 'lb' }, '8 × 60 kg', null, null],
  [
    {
      actual_reps: 8,
      actual_weight_kg: 12,
      weight_variance_kg: 2,
      load_display_unit: 'plate',
      effective_load_kg: 63,
      load_basis: 'unknown',
    },
    '8 × 12 plates',
    '+2 plates',
    null,
  ],
])('writes the set %j', (fields, ...expected) => {
  const set = setWith(fields);
  expect([actualSide(set, WORDS), formatDelta(set, WORDS), formatDerivedLoad(set)]).toEqual(
    expected,
  );
});

it('writes loads as the reader weighs them, but not the positions on a machine', () => {
  const words = { ...WORDS, units: 'imperial' } as const;
  const set = setWith({
    actual_reps: 5,
    actual_weight_kg: 133.81,
    weight_variance_kg: -2.268,
    effective_load_kg: 136.078,
    load_basis: 'known',
  });
  expect([actualSide(set, words), formatDelta(set, words), formatDerivedLoad(set, words)]).toEqual([
    '5 × 295 lb',
    '-5 lb',
    '300 lb',
  ]);
  // A machine level isn't a weight, so 133.81 is not converted to 295 here.
  expect(actualSide({ ...set, load_display_unit: 'level' }, words)).toBe('5 × 133,81 level');
});

it('writes rests and spans, and nothing for negative ones', () => {
  // 59.6 must round to 60 before it is split into minutes and seconds, or it would read '0:60'.
  expect([0, 59.6, 150, -1].map(formatRest)).toEqual(['0s', '1:00', '2:30', null]);
  expect([2820, 3720, -60].map((end) => formatSpan(at(0), at(end)))).toEqual([
    '47m',
    '1h 02m',
    null,
  ]);
});

it('letters supersets in order of appearance, but not a lone exercise', () => {
  // All share the id 'x', so the letters can come from superset_id alone. 'lone' has one member
  // and uses up no letter, which leaves A for 'b'.
  const exercises = ['lone', 'b', null, 'a', 'b', null, 'a'].map((id) => exercise('x', [], id));
  expect([...supersetLabels(exercises)]).toEqual([
    ['b', 'A'],
    ['a', 'B'],
  ]);
});

// A step back in time gives no rest: 600 to 360 is dropped, while 360 to 420 still gives 60. Equal
// times give a rest of 0, and an untimed set is skipped, so its neighbours pair up across it.
it.each([
  [
    [0, 90, 390, 600, 360],
    [90, 300, 210],
  ],
  [[600, 360, 420], [60]],
  [
    [0, 0, null, 200],
    [0, 200],
  ],
])('finds the rests between sets at %j', (times, rests) => {
  expect(
    modelOf([exercise('a', times)]).groups[0]?.tracks[0]?.rests.map(({ seconds }) => seconds),
  ).toEqual(rests);
});

it('groups supersets, and uses only a session window that encloses the sets', () => {
  const exercises = [
    exercise('a', [300, 400], 's'),
    exercise('b', [700]),
    exercise('c', [420], 's'),
    exercise('d', [null]),
  ];
  // The superset spans 300 to 420 although 'b' stands between its members, so the changeover to
  // 700 takes 280. 'd' has no time and forms no group.
  expect(modelOf(exercises, [0, 900])).toMatchObject({
    leadInSec: 300,
    trailOutSec: 200,
    unplacedSetCount: 1,
    transitions: [{ seconds: 280, fromLabel: 'a / c', toLabel: 'b' }],
  });
  // This window starts after the set at 300 and ends before the one at 700, so the axis falls back
  // to the sets: 700 - 300 = 400.
  expect(modelOf(exercises, [350, 600])).toMatchObject({ totalSec: 400, leadInSec: null });
  expect(
    [[], [null], [5, 5]].map((times) => buildSessionTimeline([exercise('a', times)])),
  ).toMatchObject(['no-sets', 'no-timestamps', 'no-span'].map((unavailable) => ({ unavailable })));
});

// One lane in full takes 58 + 15 + 16 + 4 = 93 px, and a pulse adds 20 + 13. A budget of 0 is
// unbounded. Minimal needs 30 + 14 = 44 px for one single-lane group, so 43 shows none. With [2,
// 1, 1] the first group alone needs 54, and the smaller ones behind it don't take its place.
it.each([
  [[1], false, 104, { tier: 'full', estimatedHeightPx: 93 }],
  [[1], true, 0, { tier: 'full', estimatedHeightPx: 126 }],
  [[1], true, 100, { tier: 'compact', estimatedHeightPx: 80, gutterPx: 72 }],
  [[1], true, 60, { tier: 'minimal', showHrCurve: false }],
  [[1, 1, 1, 1], false, 104, { tier: 'compact' }],
  [[1, 1, 1, 1], false, 44, { tier: 'minimal', hiddenGroupCount: 3 }],
  [[1, 1, 1, 1], false, 43, { tier: 'none', hiddenLaneCount: 4 }],
  [[2, 1, 1], false, 50, { tier: 'none' }],
  [[1, 3], false, 46, { visibleGroupCount: 1, hiddenLaneCount: 3 }],
  [[], false, 0, { tier: 'none' }],
])('plans lanes %j (pulse: %s) in %i px', (groupLaneCounts, hasHrNote, budget, expected) => {
  expect(
    planTimelineDensity({ groupLaneCounts, hasHrNote, hasTransitions: false }, budget),
  ).toMatchObject(expected);
});

it('keeps spans and ticks on the axis', () => {
  expect(spanGeometry({ startSec: -100, endSec: 900 }, 600)).toEqual({ leftPct: 0, widthPct: 100 });
  // The ideal step is 600 / 6 = 100 s, and the next step in the table is 120.
  expect(axisTicks(600)).toEqual([0, 120, 240, 360, 480, 600]);
});

it('filters a spike but keeps it as the peak, and lends no pulse to a set in a gap', () => {
  const readings = [0, 10, 20, 30, 40, 500, 510].map((sec) => ({
    atMs: sec * 1000,
    bpm: sec === 20 ? 240 : 140,
  }));
  // The set at 21 gets the filtered 140 although the nearest reading is the spike. The set at 100
  // falls between the readings at 40 and 500, and since array lengths must match, its absence from
  // setMarks is checked too.
  expect(
    buildSessionHrLane(readings, modelOf([exercise('a', [21, 100, 505])], [0, 600])),
  ).toMatchObject({
    peak: { atSec: 20, bpm: 240 },
    setMarks: [{ atSec: 21, bpm: 140 }, { atSec: 505 }],
    breakCount: 1,
  });
});

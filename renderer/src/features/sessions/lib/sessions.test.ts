/*
 * Tests the rules behind a session's screens: how a next target is drafted, merged and applied,
 * how the fields of a set are read, stepped and logged, and when sessions and exercises begin and
 * end. The functions get plain rows and return updates, which are compared without any storage.
 * Where a set goes through several writes, the updates are spread over it in the order that
 * `changeSet` uses. The session clock is given its present moment as an argument.
 */
import { serializePrescription } from '@shared/training/prescription';
import { toSessionSetView } from '@shared/training/session-views';
import type { SetPrescription } from '@shared/training/set-prescription';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { useLookupStore } from '@/stores/lookup-store';
import { bestEstimateOf } from './best-estimate';
import { loggedFigures } from './logged-figures';
import { applyTargetDraft, rebasedDraft, type TargetDraft, targetDraftOf } from './next-target';
import { isValidSet } from './occurrence-draft';
import { describePlannedSet } from './planned-set';
import { endUpdate, entryUpdate, isUnderWay, startUpdate } from './session-writes';
import {
  completionUpdate,
  fieldUpdate,
  readField,
  reopenUpdate,
  setFields,
  steppedText,
} from './set-fields';
import { changedSetsInWords } from './typed-targets';

const DROP_SET = { weightKg: 60, reps: 15, isDropset: true };
const WARMUP = { weightKg: 40, reps: 10, isWarmup: true };
/**
 * The work is the middle set: the draft is about its 82.5 kg and 5 repetitions, not about the
 * warm-up that comes first.
 */
const sets = [WARMUP, { weightKg: 82.5, reps: 5 }, DROP_SET];
/**
 * Wraps the sets in the stored form, as a plan row has them. The unit decides whether a typed
 * weight is converted at all.
 */
const targetIn = (loadDisplayUnit: string, planned: readonly SetPrescription[] = sets) => ({
  exercise: { id: 'entry', prescription: serializePrescription({ sets: planned }) },
  planName: '',
  workoutName: '',
  day: null,
  loadDisplayUnit,
});

const REST_PAUSE = { weightKg: 60, reps: 12, isRestPause: true };

it.each<[string, Partial<TargetDraft>, string, SetPrescription[]]>([
  [
    'repetitions alone keep the kilograms',
    { reps: '8' },
    'kg',
    [WARMUP, { weightKg: 82.5, reps: 8 }, DROP_SET],
  ],
  [
    'pounds are converted',
    { weight: '225' },
    'kg',
    [WARMUP, { weightKg: 225 * 0.45359237, reps: 5 }, DROP_SET],
  ],
  [
    'a level is not converted',
    { weight: '83' },
    'level',
    [WARMUP, { weightKg: 83, reps: 5 }, DROP_SET],
  ],
  [
    'an emptied field takes the target away',
    { weight: ' ' },
    'kg',
    [WARMUP, { reps: 5 }, DROP_SET],
  ],
  [
    'nothing that was lighter becomes heavier than the work',
    { weight: '50' },
    'level',
    [WARMUP, { weightKg: 50, reps: 5 }, { ...DROP_SET, weightKg: 50 }],
  ],
])('next target in pounds: %s', (_name, typed, unit, expected) => {
  const target = targetIn(unit);
  // The untouched field keeps its prefilled text. 82.5 kg are about 181.88 lb, which converted
  // back would be 82.4994, so repetitions alone must leave the stored weight as it is.
  const draft = { ...targetDraftOf(target, 'imperial'), ...typed };
  const next = applyTargetDraft(target, draft, 'imperial');
  // A refusal is a string, for which the left side becomes false and the comparison fails. In the
  // last case the drop set of 60 comes down to 50 with the work, while the warm-up of 40 is still
  // lighter and stays.
  expect(typeof next === 'object' && serializePrescription(next)).toEqual(
    serializePrescription({ sets: expected }),
  );
});

it('reads and replaces a weight as other programs write it', () => {
  const target = targetIn('kg', [{ customMetrics: { weight: 80 }, reps: 5 }]);
  expect(targetDraftOf(target, 'metric').weight).toBe('80');
  const next = applyTargetDraft(target, { weight: '85', reps: '5' }, 'metric');
  // The whole set is compared: had the custom weight been left in place, 80 and 85 would stand
  // side by side.
  expect(typeof next === 'object' && serializePrescription(next).sets).toEqual([
    { weight_kg: 85, reps: 5 },
  ]);
});

it('keeps the order of a pyramid when its first set becomes heavier', () => {
  const weights = (kilograms: number[]) => ({ sets: kilograms.map((weightKg) => ({ weightKg })) });
  // 82.5 was above the first set and is raised to 85, so that it does not fall below it. 90 is
  // still above and 60 still below, so both stay.
  const target = targetIn('kg', weights([80, 82.5, 90, 60]).sets);
  const next = applyTargetDraft(target, { weight: '85', reps: '' }, 'metric');
  expect(next).toMatchObject(weights([85, 85, 90, 60]));
});

// There is no earlier working weight to compare with, so the warm-up keeps its 20 kg under 100,
// but is brought down to 15 when the work is only 15.
it.each([
  [100, 20],
  [15, 15],
])('warms up for %d kg with %d, where the work had no weight yet', (weightKg, warmUpKg) => {
  const target = targetIn('kg', [{ weightKg: 20, isWarmup: true }, {}, {}]);
  const next = applyTargetDraft(target, { weight: String(weightKg), reps: '' }, 'metric');
  expect(next).toMatchObject({ sets: [{ weightKg: warmUpKg }, { weightKg }, { weightKg }] });
});

// A warm-up without a weight is no such set: it stays without one, while the last set follows from
// 20 to 22.5.
it('gives a new weight also to the sets that leave it to the first one', () => {
  const target = targetIn('kg', [{ isWarmup: true }, { weightKg: 20 }, {}]);
  const next = applyTargetDraft(target, { weight: '22.5', reps: '' }, 'metric');
  expect(typeof next === 'object' && next.sets.map((set) => set.weightKg)).toEqual([
    undefined,
    22.5,
    22.5,
  ]);
});

// The first weight ends in the letter o, not in a zero. The answer is the name of the problem in
// place of a prescription, so nothing half applied can be saved.
it.each<[string, SetPrescription[], TargetDraft, string]>([
  ['a weight that is none', sets, { weight: '8o', reps: '5' }, 'invalid'],
  ['a weight for warm-up sets', [WARMUP], { weight: '80', reps: '' }, 'noWorkingSets'],
  [
    'repetitions of mini-sets',
    [REST_PAUSE, { reps: 12 }],
    { weight: '60', reps: '10' },
    'restPause',
  ],
])('refuses %s as the next target', (_name, planned, draft, problem) => {
  expect(applyTargetDraft(targetIn('kg', planned), draft, 'metric')).toBe(problem);
});

it('keeps what was typed over a next target that was changed elsewhere, and nothing else', () => {
  // Only the weight differs from the base of 80, so 90 counts as typed. The 5 repetitions equal
  // the base and give way to the 6 of the newer target.
  const planned = (reps: number) => targetIn('kg', [{ weightKg: 80, reps }]);
  expect(rebasedDraft({ weight: '90', reps: '5' }, planned(5), planned(6), 'metric')).toEqual({
    weight: '90',
    reps: '6',
  });
});

it('reads no next weight in another unit than it was typed in', () => {
  // The unit changes between the two, so 90 kilograms cannot be taken for a level and the new 9 is
  // shown. Repetitions have no such unit, and the typed 8 is kept.
  const [base, latest] = [targetIn('kg'), targetIn('level', [{ weightKg: 9, reps: 5 }])];
  const draft = { weight: '90', reps: '8' };
  expect(rebasedDraft(draft, base, latest, 'metric')).toEqual({ weight: '9', reps: '8' });
});

// One set for each check: a range that ends before it begins, a negative amount, and a fraction in
// a count. As a weight, 2.5 would be valid.
it.each([{ repsMin: 12, repsMax: 8 }, { weightKg: -1 }, { reps: 2.5 }])(
  'refuses the set %j',
  (set) => {
    expect(isValidSet(set)).toBe(false);
  },
);

// Durations are stored in seconds. For an activity 1800 is shown as 30, and a typed 2 is stored as
// 120; for an exercise both numbers stay as they are.
it.each([
  [true, 30, 120],
  [false, 1800, 2],
])('takes a duration in minutes only for an activity (%s)', (isActivity, planned, stored) => {
  const [field] = setFields(
    { id: 'set', planned_metrics: { duration: 1800 } },
    null,
    isActivity,
    'metric',
  );
  expect(field?.planned).toBe(planned);
  expect(field && readField(field, '2')).toBe(stored);
});

const PLANNED = { duration: 1800, pace: 330 };

it('offers what the exercise tracks, though nothing of it was planned', () => {
  // Tempo is tracked but gets no input of its own, whereas repetitions, RPE and rest are offered
  // without being named here.
  const schema = { metrics: ['weight', 'distance', 'tempo'] };
  const keys = setFields({ id: 'set' }, schema, false, 'metric').map(({ key }) => key);
  expect(keys).toEqual(['distance', 'weight', 'reps', 'rpe', 'rest']);
});

it("calls a custom metric by its own name, in the row's input and in what was planned", () => {
  const row = { id: 'set', planned_metrics: { grip: 40 } };
  const schema = { fields: [{ key: 'grip', label: 'Griffbreite', unit: 'cm' }] };
  // The stored metric has only its key and the 40. Label and unit come from the schema, and the
  // description finds them through the field with the same key.
  const fields = setFields(row, schema, false, 'metric');
  expect(fields[0]).toMatchObject({ label: 'Griffbreite', unit: 'cm' });
  expect(describePlannedSet(i18n.t, toSessionSetView(row), null, fields)).toBe('Griffbreite 40 cm');
});

it('names the tempo with what was planned', () => {
  const row = { id: 'set', planned_reps: 8, planned_weight_kg: 80, planned_tempo: '3-1-1-0' };
  const fields = setFields(row, null, false, 'metric');
  // The tempo is taken from the set's view and not from the fields, and stands as a fact of its
  // own after the load.
  expect(describePlannedSet(i18n.t, toSessionSetView(row), null, fields)).toBe(
    '8 × 80 kg · 3-1-1-0',
  );
});

it('logs the planned work where none was entered, but no planned intensity', () => {
  const stored = {
    id: 'set',
    planned_reps: 8,
    actual_reps: 6,
    planned_rpe: 9,
    planned_metrics: PLANNED,
    actual_metrics: { distance: 400 },
  };
  // The 6 repetitions entered win over the planned 8, and the planned duration joins the distance.
  // Pace and RPE say how hard the work was to be, so copying them would claim something that
  // nobody measured.
  expect(completionUpdate(stored, false)).toEqual({
    status: 'completed',
    actual_reps: 6,
    actual_weight_kg: null,
    actual_metrics: { distance: 400, duration: 1800 },
  });
});

it('takes back all that logging a set has stored, and nothing that was typed', () => {
  const planned = { planned_reps: 5, planned_weight_kg: 60, planned_metrics: PLANNED };
  const typed = { id: 'set', ...planned, actual_weight_kg: 62.5, actual_metrics: { calories: 90 } };
  const logging = completionUpdate(typed, true);
  // Put together as `changeSet` stores it: the row, the update, then the figures derived from
  // both. 5 × 62.5 kg give the volume of 312.5, and 62.5 is 2.5 above the planned 60.
  const logged = { ...typed, ...logging, ...loggedFigures(typed, logging) };
  expect(logged).toMatchObject({ actual_reps: 5, volume_kg: 312.5, weight_variance_kg: 2.5 });
  const reopening = reopenUpdate(logged);
  // The 5 repetitions and the duration came from the plan and go again; 62.5 kg and 90 calories
  // were typed and stay. The variances must go too, or the open set would still be measured
  // against its plan.
  expect({ ...logged, ...reopening, ...loggedFigures(logged, reopening) }).toEqual({
    ...typed,
    status: 'pending',
    completed_at: null,
    actual_reps: null,
    volume_kg: 0,
    reps_variance: null,
    weight_variance_kg: null,
  });
});

// The last column is the exact set of derived fields to write. 80.06 kg, about 176.5 lb, counts as
// the planned 80, so its variance is 0. An open set gets a volume but no variance. A note gives
// nothing, which also spares `changeSet` the totals.
it.each([
  [
    'a correction',
    { status: 'completed' },
    { actual_reps: 8 },
    { volume_kg: 640, reps_variance: -2 },
  ],
  [
    'a weight typed in pounds',
    { status: 'completed' },
    { actual_weight_kg: 80.06 },
    { volume_kg: expect.closeTo(400.3), weight_variance_kg: 0, effective_load_kg: null },
  ],
  [
    'an entry before the set is done',
    { status: 'pending' },
    { actual_reps: 8 },
    { volume_kg: 640 },
  ],
  [
    'a weight that binary fractions get wrong',
    { status: 'pending', actual_reps: 9, effective_load_kg: 62.5 },
    { actual_weight_kg: 82.55 },
    { volume_kg: 742.95, effective_load_kg: null },
  ],
  [
    'a weight that stays',
    { status: 'pending', effective_load_kg: 62.5 },
    { actual_weight_kg: 80 },
    { volume_kg: 400 },
  ],
  ['a note', { status: 'completed' }, { notes: 'Deep' }, {}],
])("brings a set's derived figures in line with %s", (_name, stored, updates, derived) => {
  const planned = { planned_reps: 10, planned_weight_kg: 80, reps_variance: -5 };
  // The stored weight is text on purpose: typing 80 over "80" must count as no change and leave
  // the effective load alone. The case's own values come last and may replace these.
  const set = { id: 'set', ...planned, actual_reps: 5, actual_weight_kg: '80', ...stored };
  expect(loggedFigures(set, updates)).toEqual(derived);
});

it('measures a record by the best estimate of all logged sets, not by the heaviest', () => {
  const logged = (actual_weight_kg: number, actual_reps: number, others = {}) => ({
    id: 'set',
    status: 'completed',
    actual_weight_kg,
    actual_reps,
    ...others,
  });
  const planned = logged(90, 9, { status: 'pending' });
  const machine = logged(90, 9, { load_display_unit: 'plate' });
  // 50 × (1 + 12 / 30) is 70, while 55 kg for 4 repetitions come to about 62.3. Either set of 90
  // kg would win if it counted, but one is still pending and the other is measured in plates.
  expect(bestEstimateOf([logged(55, 4), logged(50, 12), planned, machine])).toBe(70);
  expect(bestEstimateOf([])).toBe(0);
});

const FIRST_SET = '2031-01-02T12:00:00Z';

it.each([
  ['today', { scheduled_date: '2031-01-02' }, FIRST_SET],
  ['no day', {}, FIRST_SET],
  ['an earlier day', { scheduled_date: '2031-01-01' }, undefined],
  ['today, and begun', { started_at: '2031-01-02T08:00:00Z' }, undefined],
  ['today, and skipped', { status: 'skipped' }, undefined],
])('its first logged set starts a session planned for %s: %j', (_name, session, started_at) => {
  // Out of order and with an open set among them: the start has to be the earliest time, 12:00,
  // and not that of the first row.
  const logged = ['2031-01-02T12:05:00Z', FIRST_SET, null].map((completed_at) => ({
    id: 'set',
    completed_at,
  }));
  const update = startUpdate({ id: 'session', status: 'planned', ...session }, logged);
  // An empty update leaves the session untouched. That holds for a set entered after the planned
  // day, for a start already known, and for a session that is over, as a skipped one is.
  expect(update).toEqual(started_at ? { status: 'in_progress', started_at } : {});
});

it.each([
  [
    'the day of its client, though that of the trainer is over',
    'America/Los_Angeles',
    'Europe/Berlin',
  ],
  ["the trainer's day for a client without a time zone", null, 'America/Los_Angeles'],
])('a session starts on %s', (_, timezone, TZ) => {
  vi.stubEnv('TZ', TZ);
  useLookupStore.setState({ profiles: new Map([['kim', { id: 'kim', timezone }]]) });
  const session = { id: 'session', status: 'planned', user_id: 'kim' };
  // Still 19:00 on January 1 in Los Angeles, the planned day, but already 04:00 on January 2 in
  // Berlin. Judged by Berlin, the set would count as entered later and start nothing.
  const completed_at = '2031-01-02T03:00:00Z';
  const update = startUpdate({ ...session, scheduled_date: '2031-01-01' }, [
    { id: 'set', completed_at },
  ]);
  expect(update).toEqual({ status: 'in_progress', started_at: completed_at });
});

it.each([
  ['is planned again without its only set', FIRST_SET, [], { status: 'planned', started_at: null }],
  [
    'starts with the next set without its first',
    FIRST_SET,
    ['2031-01-02T12:05:00Z'],
    { status: 'in_progress', started_at: '2031-01-02T12:05:00Z' },
  ],
  [
    'that goes on after midnight starts with its next set without its first',
    FIRST_SET,
    ['2031-01-03T00:10:00Z'],
    { status: 'in_progress', started_at: '2031-01-03T00:10:00Z' },
  ],
  ['goes on without its only set if the client has started it', '2031-01-02T11:58:00Z', [], {}],
])('a session %s', (_name, started_at, times, update) => {
  const logged = times.map((completed_at) => ({ id: 'set', completed_at }));
  // The set as it was before reopening. Its time equals the session's start in the first three
  // cases, so the start came from this set and goes with it. A start at 11:58 matches no set and
  // is kept.
  const reopened = { id: 'reopened', completed_at: FIRST_SET };
  const scheduled_date = '2031-01-02';
  // With a start already known, the planned day is not asked again, so a next set at 00:10 on
  // January 3 can still become the new start.
  const session = { id: 'session', status: 'in_progress', started_at, scheduled_date };
  expect(startUpdate(session, logged, reopened)).toEqual(update);
});

it.each([
  ['now while it is trained', ['18:05', '18:50'], '02T19:00', '02T19:00', 60],
  ['with the last set once that was hours ago', ['18:50', '18:05'], '03T15:22', '02T18:50', 50],
  ['before a set that was entered the next day', ['18:50', '03T15:20'], '03T15:22', '02T18:50', 50],
  ['before a set that was entered the same day', ['18:50', '22:30'], '02T22:31', '02T18:50', 50],
  ['after a long ride that was not logged yet', [], '02T22:00', '02T22:00', 240],
  ['with its start if nothing was ever logged', [], '09T18:00', '02T18:00', undefined],
])('a session of 18:00 ends %s', (_name, logged, now, end, duration_minutes) => {
  // A bare time is on January 2, the day of the session; "03T15:22" brings its own day.
  const instant = (time: string) => `2031-01-${time.includes('T') ? time : `02T${time}`}:00.000Z`;
  const sets = logged.map((time) => ({ id: 'set', completed_at: instant(time) }));
  const session = { id: 'session', status: 'in_progress', started_at: instant('18:00') };
  const update = endUpdate(session, sets, Date.parse(instant(now)));
  expect(update).toMatchObject({ status: 'completed', completed_at: instant(end) });
  // Compared on its own, because the key is left out when no time has passed: a session that ends
  // at its start has 0 seconds, and its duration stays unknown.
  expect(update.duration_minutes).toBe(duration_minutes);
});

it.each([
  ['between two sets', { started_at: '2031-01-02T18:00:00Z' }, '2031-01-02T18:40:00Z', true],
  ['the next morning', { started_at: '2031-01-02T18:00:00Z' }, '2031-01-03T07:00:00Z', false],
  ['once it has ended', { status: 'completed' }, '2031-01-02T18:40:00Z', false],
  ['with the first set of the day', { scheduled_date: '2031-01-02' }, '2031-01-02T12:00:00Z', true],
  ['on a later day than planned', { scheduled_date: '2031-01-02' }, '2031-01-03T12:00:00Z', false],
])('knows whether a client is training: %s', (_name, session, now, expected) => {
  const logged = [{ id: 'set', completed_at: '2031-01-02T18:30:00Z' }];
  // Without a start there are no logged sets either, so the planned day alone decides: on that day
  // training may begin at any moment, on a later one sets are only entered.
  const sets = 'started_at' in session ? logged : [];
  expect(isUnderWay({ id: 'session', ...session }, sets, Date.parse(now))).toBe(expected);
});

it.each([
  ['with its last set', 'in_progress', [FIRST_SET, '2031-01-02T12:05:00Z'], '2031-01-02T12:05:00Z'],
  ['no longer once a set is reopened', 'completed', [FIRST_SET, null], null],
])('an exercise is done %s', (_name, status, times, completed_at) => {
  const sets = times.map((time) => ({
    id: 'set',
    status: time ? 'completed' : 'pending',
    completed_at: time,
  }));
  // The stored status differs from the new one in both cases, as `entryUpdate` otherwise returns
  // nothing. The stored time of 12:00 must give way, to the last set's 12:05 or to null.
  const row = { id: 'entry', status, completed_at: FIRST_SET };
  expect(entryUpdate({ row, sets }, false)).toMatchObject({ completed_at });
});

// An empty field steps from the planned value: 1800 seconds are 30 minutes, and half a minute more
// is 30,5; a pace of 330 is 5:30 and goes to 5:31. Steps stop at 0, and text that is no number
// stays as typed.
it.each([
  ['duration', '', 1, '30,5'],
  ['duration', '0', -1, '0'],
  ['duration', '2o', 1, '2o'],
  ['rest', '90', -1, '89'],
  ['pace', '', 1, '5:31'],
] as const)('steps the %s "%s" of an activity by %i to "%s"', (key, text, direction, expected) => {
  const fields = setFields({ id: 'set', planned_metrics: PLANNED }, null, true, 'metric');
  const field = fields.find((each) => each.key === key);
  expect(field && steppedText(field, text, direction)).toBe(expected);
});

// The set has kept only the upper end, 10. Once the plan ends its range at 12, the two no longer
// belong together, and the set's own number is shown without the lower end.
it.each([
  [10, '8–10'],
  [12, '10'],
])('shows the planned range while the plan still ends it at %i', (repsMax, planned) => {
  const set = toSessionSetView({ id: 'set', planned_reps: 10 });
  expect(describePlannedSet(i18n.t, set, { repsMin: 8, repsMax }, [])).toBe(planned);
});

it('keeps the other metrics when one is saved', () => {
  // All metrics share one object, so the update has to carry the distance of 400 along with the
  // new duration.
  expect(fieldUpdate({ id: 'set', actual_metrics: { distance: 400 } }, 'duration', 60)).toEqual({
    actual_metrics: { distance: 400, duration: 60 },
  });
});

it('says in words what was typed into the sets of a day', () => {
  const before = [
    { weightKg: 80, reps: 5 },
    { weightKg: 80, reps: 5 },
  ];
  // Sets are compared by their position. The first is unchanged and gives no line, the second
  // names only its weight and note since its repetitions are the same, and the third has nothing
  // before it.
  const after = [before[0] ?? {}, { weightKg: 82.5, reps: 5, notes: 'langsam' }, { reps: 12 }];
  expect(
    changedSetsInWords(i18n.getFixedT('de'), 'Kniebeuge', [before, after], 'set', 'metric'),
  ).toEqual(['Kniebeuge, Satz 2: Gewicht 82,5, langsam', 'Kniebeuge, Satz 3: Wdh. 12']);
});

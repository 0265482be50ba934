/*
 * Checks the calendar from the outside: rows go into `composeCalendar`, and the chips, their texts
 * and the tone of the day come out. `EMPTY` is a complete input without any rows, and a case
 * spreads the few it needs over it, so what a case doesn't mention is absent. The fixtures are
 * linked by short ids, such as workout `a` in plan `p`. The large table settles which chips a day
 * has and how it is judged; the tests after it look at names, lines, amounts and order. One calls
 * `habitEvents` directly.
 */
import { DAY_OVERRIDE_FEATURES } from '@shared/contracts/day-overrides';
import { pastRowId } from '@shared/days/past-rows';
import { expect, it } from 'vitest';
import { i18n } from '@/i18n';
import { habitEvents } from './care-events';
import { composeCalendar } from './compose-calendar';
import type { Composition } from './composition';
import { eventStatusLabel } from './event-status';

/**
 * A Monday, so the `BYDAY=MO` rules below fall on it.
 */
const DAY = '2026-08-03';
/**
 * The window is this single day and `today` is the one after, so what was left undone can already
 * count as missed. Empty `terms` stand for being under contract here; cases without one pass their
 * own.
 */
const EMPTY: Composition = {
  ...{
    contracts: [],
    workoutPlans: [],
    workouts: [],
    plannedExercises: [],
    nutritionPlans: [],
    surveys: [],
    supplementPlans: [],
    supplementItems: [],
    habits: [],
    phases: [],
  },
  ...{
    sessions: [],
    diary: [],
    doses: [],
    surveyAnswers: [],
    habitCompletions: [],
    overrides: [],
    notes: [],
    metrics: [],
    activeEnergy: [],
  },
  clientId: 'c',
  from: DAY,
  to: DAY,
  today: '2026-08-04',
  unknownDays: [],
  timeZone: 'UTC',
  terms: new Map(),
  t: i18n.getFixedT('en'),
  locale: 'en',
  metricOf: (name) => ({ name, format: String }),
};

/**
 * `published_at` matters: the draft in the table has the same id without it, and shows no chip.
 */
const workoutPlans = [{ id: 'p', start_date: '2026-07-01', published_at: '2026-07-01' }];
const onMondays = (id: string) => ({ id, workout_plan_id: 'p', rrule: 'FREQ=WEEKLY;BYDAY=MO' });
const training = { workoutPlans, workouts: [onMondays('a')] };
/**
 * The only term ends on 31 July, three days before `DAY`, so nothing asked for on `DAY` is due.
 */
const terms = new Map([['ended', { from: '2026-07-01', to: '2026-07-31' }]]);
/**
 * A completed session on `DAY` unless a case changes it. `null` as the workout makes it one that
 * no plan asked for, which leaves the planned workout missed beside it.
 */
const session = (workout_id: string | null) => ({
  id: 's',
  workout_id,
  name: null,
  exercises: [],
  isRecording: false,
  status: 'completed',
  scheduled_date: DAY,
  started_at: `${DAY}T10:00:00Z`,
});
const override = (feature: string, mode: string, payload = {}) => ({
  id: 'o',
  feature,
  mode,
  payload,
  override_date: DAY,
});
/**
 * One skip for each feature there is, so the number of `override` chips expected follows the list
 * of features.
 */
const vacation = DAY_OVERRIDE_FEATURES.map((feature) => override(feature, 'skip'));
/**
 * Has no rule of its own, so it is planned on no day until an override names it.
 */
const REPLACEMENT = { id: 'x', workout_plan_id: 'p' };
/**
 * Two workouts are planned on the Monday and one takes the place of both: the table expects a
 * single `workout replaced` chip, and one session of `x` makes the day good.
 */
const replaced = {
  workoutPlans,
  workouts: [onMondays('a'), onMondays('b'), REPLACEMENT],
  overrides: [override('workout', 'replace', { workout_id: 'x' })],
};
/**
 * The chip of a missed habit still says `planned`; that it was missed shows only in the tone of
 * the day.
 */
const MISSED = 'habit planned';
/**
 * Without a `name` its chip is titled by the category, which reads 'Check-in' in English.
 */
const CHECK_IN = {
  id: '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8',
  rrule_string: 'FREQ=DAILY',
  is_active: true,
};
const answer = {
  survey_id: CHECK_IN.id,
  surveyName: 'Check-in',
  status: 'completed',
  scheduled_date: DAY,
};
/**
 * Giving an `end_date` also switches the habit off, even when that date is `DAY` itself. `more` is
 * spread last, so a case can still set `is_active` on its own.
 */
const habit = (more = {}) => ({
  id: 'h',
  schedule_kind: 'daily',
  start_date: '2026-07-01',
  is_active: !('end_date' in more),
  updated_at: '2026-09-01T09:00:00Z',
  ...more,
});
/**
 * The id of the live row, from which `pastRowId` makes that of its past form. Sessions keep
 * pointing to the live id, and the cases check that they still count for the past form.
 */
const moved = '40000000-0000-4000-a000-000000000001';
/** Since Tuesday the workout has another weekday, or is gone. */
const untilMonday = {
  id: pastRowId(moved, DAY),
  workout_plan_id: 'p',
  specific_dates: [DAY],
};
/**
 * One item at two hours makes two doses a day, so a single logged dose is only `partial`.
 */
const supplements = {
  supplementPlans: [{ id: 'sp', status: 'active' as const, start_date: '2026-07-01' }],
  supplementItems: [{ id: 'i', plan_id: 'sp', scheduled_times: ['08:00', '20:00'] }],
};
const REST_DAY = { id: 'r', name: 'Rest', calories: 1800, protein: 140, carbs: 150, fat: 60 };
/**
 * Answers the 08:00 dose of `supplements` and leaves the one at 20:00 open. Without the plan it is
 * a dose that nobody scheduled.
 */
const dose = {
  id: 'd',
  plan_item_id: 'i',
  scheduled_date: DAY,
  scheduled_time: '08:00',
  status: 'COMPLETED',
};

// Each row holds a name, the input laid over `EMPTY`, the chips as category and status in their
// order, and the tone. Chips and tone can differ on purpose: a workout made up for the day after
// leaves `workout planned` on Monday, yet the day is good. One of two workouts done gives a hit
// and a miss, so `partial`. A skip excuses the day even if the workout was done, but another
// workout that was done still makes it good while only the doses are skipped. `null` means there
// was nothing to judge.
it.each<[string, Partial<Composition>, string[], string | null]>([
  ['a workout that was not done', training, ['workout planned'], 'missed'],
  ['the same today', { ...training, today: DAY }, ['workout planned'], null],
  ['the same without a contract', { ...training, terms }, ['workout planned'], null],
  ['the same while offline', { ...training, unknownDays: [DAY] }, ['workout planned'], null],
  ["a trainer's draft", { ...training, workoutPlans: [{ id: 'p' }] }, [], null],
  [
    'one of two workouts done',
    { workoutPlans, workouts: [onMondays('a'), onMondays('b')], sessions: [session('b')] },
    ['workout planned', 'workout completed'],
    'partial',
  ],
  [
    'a workout that was done the day after',
    { ...training, sessions: [{ ...session('a'), scheduled_date: '2026-08-04' }] },
    ['workout planned'],
    'good',
  ],
  [
    'a workout that was done on the last day under contract, before the next one',
    {
      workoutPlans,
      workouts: [{ ...onMondays('a'), rrule: 'FREQ=WEEKLY;BYDAY=MO,TH' }],
      sessions: [{ ...session('a'), scheduled_date: '2026-08-05' }],
      terms: new Map([['ending', { from: '2026-07-01', to: '2026-08-05' }]]),
    },
    ['workout planned'],
    'good',
  ],
  [
    'a workout that was broken off, and done the day after',
    {
      ...training,
      sessions: [
        { ...session('a'), status: 'abandoned' },
        { ...session('a'), scheduled_date: '2026-08-04' },
      ],
    },
    ['workout abandoned'],
    'good',
  ],
  [
    'a session without a workout',
    { ...training, sessions: [session(null)] },
    ['workout planned', 'workout completed'],
    'missed',
  ],
  [
    "a session on the workout's former weekday",
    {
      workoutPlans,
      workouts: [{ ...onMondays(moved), rrule: 'FREQ=WEEKLY;BYDAY=TU' }, untilMonday],
      sessions: [session(moved)],
    },
    ['workout completed'],
    'good',
  ],
  [
    'a session of a workout that was taken out of the plan later',
    { workoutPlans, workouts: [untilMonday], sessions: [session(moved)] },
    ['workout completed'],
    'good',
  ],
  [
    "a session in the client's evening, when the trainer's next day has begun",
    {
      ...training,
      timeZone: 'America/Los_Angeles',
      sessions: [{ ...session('a'), scheduled_date: null, started_at: '2026-08-04T01:00:00Z' }],
    },
    ['workout completed'],
    'good',
  ],
  [
    'a workout that was broken off, and then done',
    { ...training, sessions: [{ ...session('a'), status: 'abandoned' }, session('a')] },
    ['workout abandoned', 'workout completed'],
    'good',
  ],
  ['a bonus workout', { sessions: [session('x')] }, ['workout completed'], null],
  [
    'a skip',
    { ...training, overrides: [override('workout', 'skip')] },
    ['workout skipped', 'override'],
    'excused',
  ],
  [
    'a day that was given back after a skip, by the trainer or the client',
    {
      ...training,
      overrides: [
        { ...override('workout', 'note'), updated_at: `${DAY}T09:00:00Z` },
        { ...override('workout', 'skip'), updated_at: `${DAY}T08:00:00Z` },
      ],
    },
    ['workout planned', 'override'],
    'missed',
  ],
  [
    'a workout done on a skipped day',
    { ...training, sessions: [session('a')], overrides: [override('workout', 'skip')] },
    ['workout completed', 'override'],
    'excused',
  ],
  [
    'the replacement done',
    { ...replaced, sessions: [session('x')] },
    ['workout completed', 'override'],
    'good',
  ],
  ['a replacement of two workouts', replaced, ['workout replaced', 'override'], 'missed'],
  [
    'a replacement that was deleted',
    { ...replaced, workouts: [onMondays('a')] },
    ['workout planned', 'override'],
    'missed',
  ],
  [
    'doses of a plan that was closed before',
    {
      ...supplements,
      supplementPlans: [
        ...supplements.supplementPlans,
        { id: 'x', status: 'completed' as const, archived_at: '2026-07-20' },
      ],
      overrides: [override('supplement', 'replace', { supplement_plan_id: 'x' })],
    },
    ['override', 'supplement skipped'],
    'excused',
  ],
  [
    'a workout on a day of rest',
    { ...replaced, workouts: [REPLACEMENT] },
    ['workout replaced', 'override'],
    'missed',
  ],
  [
    'the targets of a day template that no plan stands behind',
    { overrides: [override('nutrition', 'replace', { day_template: REST_DAY })] },
    ['override', 'nutrition replaced'],
    'missed',
  ],
  [
    'food eaten on a skipped day',
    {
      nutritionPlans: [{ id: 'n', start_date: '2026-07-01', is_active: true }],
      diary: [{ id: 'd', entry_date: DAY, food_name: null, calories: 300 }],
      overrides: [override('nutrition', 'skip')],
    },
    ['override', 'nutrition'],
    'excused',
  ],
  ['one of two doses', { ...supplements, doses: [dose] }, ['supplement partial'], 'partial'],
  ['no dose logged', supplements, ['supplement planned'], 'missed'],
  [
    'doses skipped by the trainer',
    { ...supplements, overrides: [override('supplement', 'skip')] },
    ['override', 'supplement skipped'],
    'excused',
  ],
  [
    'a dose taken on a skipped day',
    { ...supplements, doses: [dose], overrides: [override('supplement', 'skip')] },
    ['override', 'supplement completed'],
    'excused',
  ],
  [
    'a workout done while the doses are skipped',
    {
      ...{ ...training, ...supplements, sessions: [session('a')] },
      overrides: [override('supplement', 'skip')],
    },
    ['workout completed', 'override', 'supplement skipped'],
    'good',
  ],
  [
    "an answer to an earlier contract's survey",
    {
      surveyAnswers: [
        { survey_id: 'old', surveyName: 'Intake', status: 'completed', scheduled_date: DAY },
      ],
    },
    ['survey completed'],
    null,
  ],
  ['a habit until it was switched off', { habits: [habit({ end_date: DAY })] }, [MISSED], 'missed'],
  ['the day after', { habits: [habit({ end_date: '2026-08-02' })] }, [], null],
  [
    'a habit that a freeze bridged',
    {
      habits: [habit()],
      habitCompletions: [{ habit_id: 'h', scheduled_date: DAY, status: 'frozen' }],
    },
    ['habit frozen'],
    'good',
  ],
  [
    'a habit beside a skipped workout',
    { ...training, habits: [habit()], overrides: [override('workout', 'skip')] },
    ['workout skipped', 'override', MISSED],
    'excused',
  ],
  [
    'a habit on a vacation from everything',
    { habits: [habit()], overrides: vacation },
    vacation.map(() => 'override'),
    null,
  ],
  [
    'the same while the phone still asks for it',
    { habits: [habit()], overrides: vacation, today: DAY },
    [...vacation.map(() => 'override'), 'habit planned'],
    null,
  ],
  [
    'a questionnaire that was switched off later',
    {
      surveys: [
        { ...CHECK_IN, is_active: false },
        { ...CHECK_IN, id: pastRowId(CHECK_IN.id, DAY), deleted_at: `${DAY}T09:00:00Z` },
      ],
    },
    ['survey planned'],
    'missed',
  ],
  [
    "a check-in in the place of the day's own",
    {
      surveys: [CHECK_IN, { id: 'x', is_active: true }],
      surveyAnswers: [
        { survey_id: 'x', surveyName: 'x', status: 'completed', scheduled_date: DAY },
      ],
      overrides: [override('survey', 'replace', { survey_id: 'x' })],
    },
    ['override', 'survey completed'],
    'good',
  ],
  [
    'one of two check-ins',
    { surveys: [{ ...CHECK_IN, scheduled_times: ['08:00', '20:00'] }], surveyAnswers: [answer] },
    ['survey partial'],
    'partial',
  ],
  [
    'one of two that was answered twice',
    {
      surveys: [{ ...CHECK_IN, scheduled_times: ['08:00', '20:00'] }],
      surveyAnswers: [answer, answer].map((row) => ({ ...row, scheduled_time: '08:00' })),
    },
    ['survey partial'],
    'partial',
  ],
  [
    'a check-in answered on a skipped day',
    { surveys: [CHECK_IN], surveyAnswers: [answer], overrides: [override('survey', 'skip')] },
    ['override', 'survey completed'],
    'excused',
  ],
  ['a dose that nobody scheduled', { doses: [dose] }, ['supplement completed'], null],
  [
    'one that was skipped at first',
    {
      doses: [
        { ...dose, id: 'before', status: 'SKIPPED' },
        { ...dose, updated_at: DAY },
      ],
    },
    ['supplement completed'],
    null,
  ],
])('shows and judges %s', (_, rows, chips, tone) => {
  // `rows` comes last, so a case may also replace `today`, `terms` or the time zone. The order of
  // the chips is part of the check.
  const day = composeCalendar({ ...EMPTY, ...rows }).get(DAY);
  expect(
    day?.events.map(({ category, status = '' }) => `${category} ${status}`.trim()) ?? [],
  ).toEqual(chips);
  // A day missing from the result and a day without a tone both count as `null`.
  expect(day?.tone ?? null).toBe(tone);
});

// Only `locale` changes between the two runs, while `t` stays the English one of `EMPTY`. The
// German name of the activity therefore has to come from the locale.
it.each([
  ['en', 'Running'],
  ['de', 'Laufen'],
])('names what was done, also a run that was ticked off on the phone (%s)', (locale, run) => {
  const exercise = { id: 'e', name: 'Renamed', status: null, setsDone: 0, setsTotal: 0 };
  // Three sources for a name: the snapshot's own name goes before the present 'Renamed', an
  // activity is named by its type, and without a snapshot the present name is left.
  const exercises = [
    { ...exercise, snapshot: { name: 'Squat' } },
    { ...exercise, snapshot: { kind: 'activity', activity_type: 'running' } },
    exercise,
  ];
  const sessions = [{ ...session('a'), exercises }];
  const [event] = composeCalendar({ ...EMPTY, locale, sessions }).get(DAY)?.events ?? [];
  expect(event?.items?.().map(({ title }) => title)).toEqual(['Squat', run, 'Renamed']);
});

// `terms` ended before this day. What the client did still shows, but nothing planned is held
// against them, so the tone stays empty.
it('shows without a contract what was done, and calls nothing due', () => {
  const day = composeCalendar({
    ...{ ...EMPTY, ...training, ...supplements, terms },
    sessions: [session('a')],
    doses: [dose],
    surveys: [CHECK_IN],
  }).get(DAY);
  // The plan has two doses a day, yet the chip counts 1/1: without a contract the one at 20:00
  // wasn't due and doesn't enter the total. The unanswered check-in stays visible and says why it
  // isn't due.
  const events = day?.events.map((event) => [event.title, eventStatusLabel(EMPTY.t, event)]);
  expect(events).toEqual([
    ['Workout session', 'Completed'],
    ['1/1 taken', 'Completed'],
    ['Check-in', 'Not due without a contract'],
  ]);
  expect(day?.tone).toBeNull();
});

// The replacement has to be named whether or not the contract still runs. The parameter `terms`
// hides the constant of that name inside the test.
it.each([
  ['under contract', EMPTY.terms],
  ['after its end', terms],
])('names the workout that replaces the planned one %s', (_, terms) => {
  // Only `a` recurs. `b` has no rule, so it can reach the day through the override alone.
  const workouts = [
    { ...onMondays('a'), name: 'Legs' },
    { id: 'b', workout_plan_id: 'p', name: 'Back' },
  ];
  const overrides = [override('workout', 'replace', { workout_id: 'b' })];
  const [event] =
    composeCalendar({ ...EMPTY, terms, workoutPlans, workouts, overrides }).get(DAY)?.events ?? [];
  // `entityId` stays with the planned workout and `occurrenceWorkoutId` names the one that takes
  // its place. The links need both apart, as the editing tab opens the second.
  expect(event).toMatchObject({ title: 'Back', entityId: 'a', occurrenceWorkoutId: 'b' });
  expect(event?.lines?.()).toContainEqual({ label: 'Instead of', value: 'Legs' });
});

// The number of exercises is told while the day is today, and no longer once it has passed.
it.each([
  [DAY, '1 exercise'],
  ['2026-08-04', undefined],
])('tells on %s what the workout of this day holds: %s', (today, subtitle) => {
  const plannedExercises = [{ id: 'e', workout_id: 'a' }];
  const day = composeCalendar({ ...EMPTY, ...training, plannedExercises, today }).get(DAY);
  expect(day?.events[0]?.subtitle).toBe(subtitle);
});

// Other sets are stored by the id of the plan's exercise. If the plan has since exchanged that
// exercise, they apply to nothing, and the day must not be called adjusted.
it('calls a day adjusted while the plan still has what other sets were given for', () => {
  const entry = '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8';
  // Nested by workout and then by exercise: the entry belongs to workout `a`. An empty object is
  // enough to count as given.
  const payload = { workout_prescriptions: { a: { [entry]: {} } } };
  const overrides = [override('workout', 'note', payload)];
  // Builds the same day twice, with only the id of the planned exercise changing, so a difference
  // between the results can come from nothing else.
  const dayWith = (id: string) => {
    const plannedExercises = [{ id, workout_id: 'a' }];
    const day = composeCalendar({ ...EMPTY, ...training, overrides, plannedExercises }).get(DAY);
    const exception = day?.events.find(({ category }) => category === 'override');
    return { title: exception?.title, lines: day?.events[0]?.lines?.() };
  };
  const adjusted = expect.objectContaining({ label: 'Targets of this day' });
  // The first plan still holds the entry with the other sets, the second has a different exercise
  // in its place.
  const [planned, exchanged] = [dayWith(entry), dayWith('another')];
  expect(planned.lines).toContainEqual(adjusted);
  expect(exchanged.lines).not.toContainEqual(adjusted);
  expect([planned.title, exchanged.title]).toEqual(['Adjusted', 'Note']);
});

// With `add_active` the 500 recorded are added to the target: 1800 + 500 = 2300, and 2290 eaten
// meets it. A target of 0 isn't raised to 500 and judged; the diary then has no outcomes.
it.each([
  [1800, { comparison: { actual: 2290, planned: 2300, isMet: true } }],
  [0, { outcomes: [] }],
])(
  'measures a diary against a target of %i that the recorded activity raises',
  (calories, event) => {
    const plan = { id: 'n', start_date: '2026-07-01', is_active: true, data: { calories } };
    const day = composeCalendar({
      ...EMPTY,
      nutritionPlans: [{ ...plan, activity_allowance_mode: 'add_active' }],
      activeEnergy: [{ day: DAY, value: 500 }],
      diary: [{ id: 'd', entry_date: DAY, food_name: null, calories: 2290 }],
    }).get(DAY);
    // `toMatchObject` compares only the fields given, but the array must have the same length, so
    // the diary is the one event of the day.
    expect(day?.events).toMatchObject([event]);
  },
);

// The mirror may hand over its rows in any order. Each case runs the same rows, once as written
// and once reversed, and expects the same calendar.
it.each([
  ['of one computer', <Row>(rows: Row[]) => rows],
  ['of another', <Row>(rows: Row[]) => rows.toReversed()],
])('gives habits and doses the same order in the mirror %s', (_, ordered) => {
  const item = (id: string, ...scheduled_times: string[]) => ({
    id,
    plan_id: 'sp',
    scheduled_times,
  });
  // Magnesium comes first as written but is taken last, and Walk stands before Drink, so the input
  // order fails in the first run already if nothing sorts.
  const day = composeCalendar({
    ...{ ...EMPTY, ...supplements },
    supplementItems: ordered([item('Magnesium', '21:00'), item('Iron', '08:00', '16:00')]),
    habits: ordered([habit({ id: 'w', name: 'Walk' }), habit({ id: 'd', name: 'Drink' })]),
  }).get(DAY);
  // Both items share one chip: one dose of Magnesium and two of Iron make three.
  expect(day?.events.map(({ title }) => title)).toEqual(['3 doses', 'Drink', 'Walk']);
  // Sorted by hour across the items, so the two Iron doses come before the Magnesium of 21:00.
  expect(day?.events[0]?.items?.().map(({ meta }) => meta)).toEqual(['08:00', '16:00', '21:00']);
});

// The past row was closed on the evening of `DAY` under its old name, and the live row carries the
// new one.
it('names a habit on each day as it was called then', () => {
  const past = habit({ id: pastRowId(moved, DAY), name: 'Drink', deleted_at: `${DAY}T20:00:00Z` });
  const habits = [habit({ id: moved, name: 'Walk' }), past];
  // The window reaches one day further here, to have a day on either side of the change.
  const days = composeCalendar({ ...EMPTY, habits, to: '2026-08-04' });
  const titles = [...days.values()].flatMap(({ events }) => events.map(({ title }) => title));
  // One title a day: the past form and the live habit must not both show on `DAY`.
  expect(titles).toEqual(['Drink', 'Walk']);
});

// The replacing plan ended the day before, so although it is marked `active` it can't stand in on
// this day. The override says that its replacement is missing, and no supplement chip claims one.
it('calls no day replaced by a plan that does not run on it', () => {
  const ended = { id: 'x', status: 'active' as const, end_date: '2026-08-02' };
  const day = composeCalendar({
    ...EMPTY,
    supplementPlans: [...supplements.supplementPlans, ended],
    overrides: [override('supplement', 'replace', { supplement_plan_id: 'x' })],
  }).get(DAY);
  expect(day?.events).toMatchObject([{ category: 'override', title: 'Replacement missing' }]);
});

// The habit was made at 11:00, after the hour of its 07:00 dose. Since that dose was done all the
// same, it counts as due and as done.
it('counts the doses of a habit that were done on its first day after their hour, as its card does', () => {
  const times = ['07:00', '20:00'];
  // Goes to `habitEvents` directly, as only the habit's own count matters here and not the
  // judgement of the day.
  const [event] = habitEvents({
    ...EMPTY,
    habits: [{ ...habit(), created_at: `${DAY}T11:00:00Z`, scheduled_times: times }],
    habitCompletions: times.map((scheduled_time) => ({
      ...{ habit_id: 'h', scheduled_date: DAY, scheduled_time, status: 'completed' },
    })),
  });
  // A count appears only when more than one dose is due, so this also proves that the morning dose
  // was kept: with just the 20:00 one due there would be no subtitle.
  expect(event?.subtitle).toBe('2/2');
});

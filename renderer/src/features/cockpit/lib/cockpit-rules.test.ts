/*
 * Pins down the rules behind the cockpit's figures and captions: what is counted, what is left
 * out, how things are ordered and how they read in the viewer's units and language. The cases feed
 * small hand-made records straight into the functions, without rendering anything or asking a
 * server. Today's date and the window are passed in wherever they matter, so the results don't
 * depend on the day of the run. Most expectations can be worked out by hand from the records above
 * them.
 */
import { type ActivityFeedRow, EVENT_TYPES, type FeedRowOf } from '@shared/activity/activity-feed';
import type { MetricDetailEntry, MetricDetailResult } from '@shared/activity/metric-detail';
import type { FeedPeriodGroup } from '@shared/activity/period-groups';
import { sumComparison } from '@shared/analytics/comparison';
import { resolveComparisonWindow } from '@shared/analytics/comparison-window';
import { canonicalMetricKey } from '@shared/metrics/keys';
import { expect, it } from 'vitest';
import { toHabitCardVM, toHabitCompletionVM } from '@/features/habits/lib/habit-records';
import { i18n } from '@/i18n';
import { formatMetricValue, NO_VALUE } from '@/lib/format';
import { perDayLine, windowCaption } from './comparison-texts';
import { goalSummary, habitTotals, habitWindowRows, surveyWindowSummary } from './domain-rows';
import { macrosAgainstTargets, macroWindowSummary, mealGroupTotals } from './domain-summary';
import { FILTER_GROUPS } from './feed-filters';
import { groupFeedRows, groupSummary, readableFields, rowSubtitle } from './feed-groups';
import { tileReading } from './tile-reading';

const t = i18n.getFixedT('en');
/**
 * Monday to Sunday, both days included. Several cases place records just outside it or on its last
 * day.
 */
const WEEK = { start: '2026-08-03', end: '2026-08-09' };

it('gives every event type but photos exactly one chip', () => {
  // Comparing sorted lists, not sets, catches a type that sits in two groups as well as one that
  // sits in none.
  expect(FILTER_GROUPS.flatMap(({ types }) => [...types]).sort()).toEqual(
    EVENT_TYPES.filter((type) => type !== 'progress_photo').sort(),
  );
});

// The two expected texts are the pair that the summary returns. A figure of null is left out,
// while a measured 0 is written: no calories known gives no text, but an average of 0 gives "0
// kcal". Planned sessions bring out the zero completed ones, which stay silent when nothing was
// planned.
it.each([
  [{}, '', ''],
  [{ sessionsPlanned: 3 }, '0 completed sessions · 3 training days were due', ''],
  [{ avgKcal: 2110, avgTargetKcal: 2000, prCount: 1 }, '1 record beaten · 2,110 kcal of 2,000', ''],
  [
    { avgKcal: 0, supplementPct: 0, supplementTaken: 0, supplementScheduled: 2 },
    '0 kcal',
    ' · 0 of 2 doses',
  ],
])('summarises a group with %j', (figures, ...expected) => {
  const empty = {
    sessionsCompleted: 0,
    sessionsPlanned: null,
    prCount: 0,
    avgKcal: null,
    avgTargetKcal: null,
    supplementPct: null,
  };
  expect(groupSummary({ ...empty, ...figures } as FeedPeriodGroup, t, 'en')).toEqual(expected);
});

it('lists what shares a moment in the same order on every day', () => {
  // Newest first, and within one moment by metric key or by the order of meals in the day. "Lunch"
  // has a capital to show that its place doesn't depend on spelling. All seven rows carry the same
  // day, so one group takes them all.
  const rows = [
    ['2026-08-04T07:10', 'body_metric', { metric_key: 'd' }],
    ['2026-08-04T07:10', 'body_metric', { metric_key: 's' }],
    ['2026-08-04T00:00', 'nutrition_meal', { meal_type: 'breakfast' }],
    ['2026-08-04T00:00', 'nutrition_meal', { meal_type: 'Lunch' }],
    ['2026-08-04T00:00', 'nutrition_meal', { meal_type: 'dinner' }],
    ['2026-08-03T07:10', 'body_metric', { metric_key: 'd' }],
    ['2026-08-03T07:10', 'body_metric', { metric_key: 's' }],
  ].map(([sort_ts, type, payload]) => ({ sort_ts, type, payload, day: '2026-08-04' }));
  // Puts every tie in the wrong order: "s" comes before "d" on both days, and breakfast after
  // lunch and dinner. A stable sort by time alone would leave them so and fail.
  const shuffled = [3, 6, 4, 1, 0, 2, 5].map((index) => rows[index]);
  const [group] = groupFeedRows(shuffled as unknown as ActivityFeedRow[], [
    WEEK as FeedPeriodGroup,
  ]);
  expect(group?.rows).toEqual(rows);
});

it('reads out only the plain fields of a payload', () => {
  // One field for each reason to be dropped: an id, an empty text, a nested object and a null. The
  // 0 stays, so a check for truthiness would be wrong here.
  const payload = { goal_id: 'c0ffee', count: 0, paid: true, text: '', nested: {}, absent: null };
  expect(readableFields(payload)).toEqual([
    ['count', 0],
    ['paid', true],
  ]);
});

it("writes a session's volume and a goal in the viewer's unit", () => {
  const place = { sort_ts: '2026-08-03T08:00:00.000Z', day: '2026-08-03', time: null };
  const session: FeedRowOf<'workout_session'> = {
    type: 'workout_session',
    event_id: 'workout_session:1',
    ...place,
    title: 'Legs',
    subtitle: '4/4 sets · 1,667 kg · RPE 8',
    icon: 'workout',
    deeplink: { panel: 'workoutSessions' },
    payload: {
      session_id: '1',
      status: 'completed',
      exercises_total: 1,
      sets_done: 4,
      sets_total: 4,
      duration_minutes: null,
      total_volume_kg: 1667,
      overall_rpe: 8,
      pr_count: 0,
      prs: [],
      scheduled_date: null,
    },
  };
  const goal: FeedRowOf<'goal_created'> = {
    type: 'goal_created',
    event_id: 'goal_created:1',
    ...place,
    title: 'New goal: Lose weight',
    subtitle: '70 → 65 kg',
    icon: 'goal',
    deeplink: { panel: 'goals' },
    payload: {
      goal_id: '1',
      category: 'progress',
      start_value: 70,
      target_value: 65,
      unit: 'kg',
      deadline: null,
    },
  };
  // The subtitle is a bare number without a unit, so the converted text has to come from the value
  // and unit in the payload.
  const habit: ActivityFeedRow = {
    ...place,
    type: 'habit_checkin',
    event_id: 'habit_checkin:1',
    title: 'Step on the scale Completed',
    subtitle: '70',
    icon: 'habit',
    deeplink: { panel: 'habits' },
    payload: {
      completion_id: '1',
      habit_id: '1',
      status: 'completed',
      value_number: 70,
      unit: 'kg',
      scheduled_date: null,
    },
  };
  // Has the shape of the captions that the cockpit's hook returns, but ignores the key and always
  // writes imperial units, so the unit can only come from the row.
  const inPounds = (_: string, unit?: string | null) => ({
    name: '',
    format: (value: number | null, digits?: number) =>
      formatMetricValue(value, unit, digits, NO_VALUE, 'imperial', 'en'),
  });
  // 1,667 kg is about 3,675.1 lb, written without decimals. The sets and the RPE around it must
  // stay as they were.
  expect(rowSubtitle(session, inPounds)).toBe('4/4 sets · 3,675 lb · RPE 8');
  expect(rowSubtitle(goal, inPounds)).toBe('154.3 lb → 143.3 lb');
  expect(rowSubtitle(habit, inPounds)).toBe('154.3 lb');
});

it('names the years of two periods that lie in different ones', () => {
  // The end of the period also serves as today, so the window isn't cut short.
  const caption = (from: string, to: string, locale: string) =>
    windowCaption(resolveComparisonWindow({ type: 'custom', from, to }, to, []), t, locale);
  // Each period lies within a single year, yet both name it, because the previous one starts in
  // 2025 and the current one ends in 2026.
  expect(caption('2026-01-01', '2026-12-31', 'de')).toBe(
    '01.01.2026–31.12.2026 vs 01.01.2025–31.12.2025',
  );
  // A window of one day is compared with the day before, which here falls in the old year.
  expect(caption('2027-01-01', '2027-01-01', 'en')).toBe('Jan 1, 2027 vs Dec 31, 2026');
});

it('names both lengths when two phases differ in length', () => {
  const window = resolveComparisonWindow({ type: 'phase', phaseId: 'b' }, '2026-09-01', [
    { id: 'a', start_date: '2026-07-18', end_date: '2026-07-31' },
    { id: 'b', start_date: '2026-08-01', end_date: '2026-08-28' },
  ]);
  // Both phases lie in 2026, so no year is written, but 28 days against 14 calls for the lengths.
  expect(windowCaption(window, t, 'en')).toBe('Aug 1–28 vs Jul 18–31 · 28 vs 14 days');
  // The sums are equal, but 14 over 28 days is 0.5 a day and 14 over 14 days is 1, hence -0.50.
  expect(perDayLine(sumComparison(14, 14, 28, 14), t, 'en')).toBe('-0.50 per day (28 vs 14 days)');
  // Windows of 7 days each need no rate per day, although the sums differ.
  expect(perDayLine(sumComparison(4, 2, 7, 7), t, 'en')).toBeNull();
});

it('averages the diary over logged days, with legacy meal names in their slots', () => {
  const entry = (mealType: string | null, entryDate: string | null, calories: number) => ({
    mealType,
    entryDate,
    calories,
    protein_g: null,
    carbs_g: null,
    fat_g: null,
  });
  // Lunch has three entries on two days, one of them dated by a timestamp. "brunch" is no known
  // slot and has no date, so it lands in "other" without a logged day.
  const entries = [
    entry('brunch', null, 1000),
    entry('Lunch', '2026-08-03T00:00:00Z', 200),
    entry('lunch', '2026-08-03', 400),
    entry('lunch', '2026-08-05', 400),
  ];
  // Lunch adds up to 1,000 kcal over 2 days, which makes 500, and is half of the 2,000 kcal of the
  // whole list. "other" has no day to divide by, so its average is null, not 0.
  expect(mealGroupTotals(entries)).toMatchObject([
    { mealType: 'lunch', entryCount: 3, loggedDays: 2, avgCaloriesPerLoggedDay: 500, sharePct: 50 },
    { mealType: 'other', avgCaloriesPerLoggedDay: null },
  ]);
  // The undated 1,000 kcal are left out, or the average would be 1,000. Protein that nobody stated
  // counts as 0 g here, unlike in the comparison with targets below.
  expect(macroWindowSummary(entries)).toMatchObject({
    loggedDays: 2,
    avgCalories: 500,
    avgProtein: 0,
  });
  expect(macroWindowSummary([]).avgCalories).toBeNull();
  const withMacros = [
    ...entries,
    { ...entry('snack', '2026-08-05', 100), protein_g: 20, carbs_g: 10 },
    { ...entry('snack', '2026-08-06', 400), protein_g: 80, carbs_g: 30 },
  ];
  // The 3rd has a target but no stated protein, and the 6th has protein but no target, so only the
  // 5th can be compared.
  const protein = new Map([
    ['2026-08-03', 130],
    ['2026-08-05', 30],
  ]);
  const targetsOf = (macro: string) => (day: string) =>
    macro === 'protein_g' ? protein.get(day) : null;
  // Protein compares 20 g with a target of 30 g, from the 5th alone. Carbs have no target on
  // either day, so the average covers both: 10 g and 30 g make 20 g. Fat is never stated and stays
  // null.
  expect(macrosAgainstTargets(withMacros, targetsOf)).toMatchObject({
    protein: { avgCompared: 20, avgTarget: 30 },
    carbs: { avgCompared: 20, avgTarget: null },
    fat: { avgCompared: null },
  });
});

it('ranks habits worst first, those with nothing due last, and leaves out archived ones', () => {
  const habit = (id: string, more = {}) =>
    toHabitCardVM({ id, schedule_kind: 'daily', start_date: '2026-01-01', ...more }, null);
  const done = (habit_id: string, day: number) =>
    toHabitCompletionVM({
      id: `${habit_id}${day}`,
      habit_id,
      scheduled_date: `2026-08-0${day}`,
      status: 'completed',
    });
  // The 4th is a day off. "twice" exists on that day only and has one of its two doses done: the
  // other is excused, which leaves 1 of 1. "daily" was done on the 3rd, 4th and 9th, so it has 3
  // of 7; its dose on the 2nd lies before the window.
  const rows = habitWindowRows(
    [
      habit('paused', { paused_from: '2026-08-01' }),
      habit('weekly', { schedule_kind: 'weekly_target', weekly_target_count: 1 }),
      habit('daily'),
      habit('twice', {
        scheduled_times: ['08:00', '20:00'],
        start_date: '2026-08-04',
        end_date: '2026-08-04',
      }),
      habit('old', { archived_at: '2026-02-01' }),
    ],
    [
      ...[done('weekly', 4), done('twice', 4)],
      ...[done('daily', 2), done('daily', 3), done('daily', 4), done('daily', 9)],
    ],
    WEEK,
    // What was done on a day off counts, what wasn't is excused.
    { today: WEEK.end, isOff: (day) => day === '2026-08-04', timeZone: 'UTC' },
  );
  // "twice" and "weekly" tie at 100 and go by id. "paused" had nothing due, so it has no rate and
  // comes last, and "old" was archived long before the window.
  expect(rows.map(({ id, adherence, paused }) => [id, adherence, paused])).toEqual([
    ['daily', 43, false],
    ['twice', 100, false],
    ['weekly', 100, false],
    ['paused', null, true],
  ]);
  // 7, 1 and 1 doses were due, and 3, 1 and 1 were done: 5 of 9 is 56 percent.
  expect(habitTotals(rows)).toEqual({ scheduled: 9, completed: 5, pct: 56 });
});

it('rates check-ins against the slots of the surveys', () => {
  const survey = {
    id: 'own',
    is_active: true,
    start_date: '2026-07-01',
    rrule_string: 'FREQ=WEEKLY;BYDAY=MO,WE,FR',
  };
  const answer = (scheduled_date: string | null, more = {}) => ({
    id: `${scheduled_date}`,
    survey_id: 'own',
    status: 'completed',
    scheduled_date,
    ...more,
  });
  // The rule gives slots on the 3rd, 5th and 7th, and the override takes away the 7th, so two
  // remain. The answer of the 5th belongs to another company, which leaves that slot pending. The
  // answer without a date fills no slot and is counted apart.
  const summary = surveyWindowSummary(
    {
      companyId: 'co',
      timezone: 'UTC',
      today: '2026-08-10',
      surveys: [survey],
      completions: [
        answer('2026-08-03'),
        answer('2026-08-05', { company_id: 'other' }),
        answer(null),
      ],
      overrides: [{ feature: 'survey', mode: 'skip', override_date: '2026-08-07' }],
    },
    WEEK,
  );
  expect(summary).toMatchObject({
    rows: [{ surveyId: 'own', scheduled: 2, completed: 1, pending: 1 }],
    overallPct: 50,
    undatedCount: 1,
  });
});

it("hides a locked or unmeasured goal's values, and counts deadlines by their day", () => {
  const ZEROS = { start_value: 0, current_value: 0, target_value: 95 };
  // "unmeasured" and "from 0" hold the same zeros, but only the first is linked to a metric. Its
  // zeros mean that nothing was measured yet, while those of the other are real values.
  const summary = goalSummary(
    [
      {
        id: 'locked',
        consent_state: 'consent_missing',
        start_value: 0,
        current_value: 0,
        target_value: 80,
        status: 'active',
        deadline: '2026-08-09T00:00:00Z',
      },
      { id: 'done', status: 'completed', deadline: '2026-07-01' },
      { ...ZEROS, id: 'unmeasured', status: 'paused', linked_metric_keys: '["waist"]' },
      { ...ZEROS, id: 'from 0', status: 'paused' },
      { id: 'dropped', status: 'abandoned', deadline: '2026-07-01' },
      { id: 'late', status: 'not_started', deadline: '2026-07-01' },
    ],
    WEEK,
    WEEK.end,
  );
  // The target survives the lock; only the start and the current value are hidden.
  expect(summary.rows[0]).toMatchObject({ startValue: null, currentValue: null, targetValue: 80 });
  expect(summary.rows[2]).toMatchObject({ startValue: null, currentValue: null, targetValue: 95 });
  expect(summary.rows[3]).toMatchObject({ startValue: 0, currentValue: 0 });
  // The locked goal is due on the last day of the window, which is also today, so it counts as due
  // but not yet as overdue. Of the three goals with a deadline in July, the completed and the
  // abandoned one can't be late any more.
  expect(summary).toMatchObject({ activeCount: 1, dueInWindowCount: 1, overdueCount: 1 });
});

/**
 * Only the answer of 10:00 may win: the one of 11:00 is null, the next lies after today, and the
 * last has a time that can't be parsed.
 */
const answers = [
  ['2026-08-09', '2026-08-09T09:00:00Z', true],
  ['2026-08-09', '2026-08-09T10:00:00Z', false],
  ['2026-08-09', '2026-08-09T11:00:00Z', null],
  ['2026-08-10', '2026-08-10T10:00:00Z', true],
  ['2026-08-09', 'soon', true],
].map(
  ([day, measuredAt, valueBoolean]) => ({ day, measuredAt, valueBoolean }) as MetricDetailEntry,
);

// A measured value is shown even without consent, unless the result says it was withheld. Without
// any series, the reason decides: unknown consent, no data, or a truncated result, which counts as
// a failure because the series may have been cut off.
it.each([
  ['calorie_goal_hit', {}, { value: false }],
  ['body_weight', {}, { value: 71.7, day: '2026-08-08' }],
  ['body_weight', { consent: 'notShared' }, { value: 71.7 }],
  ['body_weight', { consent: 'notShared', withheld: true }, { kind: 'notShared' }],
  ['body_weight', { consent: 'unknown', keys: [] }, { kind: 'unknown' }],
  ['body_weight', { keys: [] }, { kind: 'noData' }],
  ['body_weight', { keys: [], truncated: true }, { kind: 'failed' }],
])('reads the tile %s with %j', (key, more, expected) => {
  // The value of the 10th lies after today, so the reading has to go back to the 8th.
  const daily = [
    { day: '2026-08-08', value: 71.7, sampleCount: 1 },
    { day: '2026-08-10', value: 99, sampleCount: 1 },
  ];
  // The series carries the canonical key, while the tile asks with the short one.
  const series = {
    metricKey: canonicalMetricKey(key),
    daily,
    entries: answers,
    sources: [],
    latestAt: null,
    latestSourceId: null,
  };
  const detail: object = {
    today: WEEK.end,
    consent: 'shared',
    consentCategory: 'body',
    keys: [series],
    ...more,
  };
  expect(tileReading(detail as MetricDetailResult, key)).toMatchObject(expected);
});

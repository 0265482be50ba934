/*
 * Feeds rows to a test client and checks the figures that the rails, the period groups and
 * parsePeriod give back. Most expectations depend on the calendar: the client's today is Wednesday
 * 12 August 2026, the default window runs from the 6th to the 12th, and the client's clock is
 * several hours behind UTC. Tests add to the contract and plans set up in beforeEach, or replace
 * them by writing a row with the same id.
 */
import { testId } from '@main/testing/test-id';
import { pastRowId } from '@shared/days/past-rows';
import type { ComparisonPeriod } from '@shared/days/timeframe';
import { beforeEach, expect, it } from 'vitest';
import { buildFeedPage } from '../feed/feed-page';
import { CLIENT, CONTRACT, eachClient } from '../testing/each-client';
import { buildComparisonRail } from './comparison-rail';
import { parsePeriod } from './parse-period';
import { buildPeriodGroups } from './period-groups';
import { buildStatusRail } from './status-rail';

const { given, frame } = eachClient();
const FOOD_PLAN = testId(3);
/**
 * Shared by both kinds of plan. The start lies well before the default window and the one before
 * it, so a plan with these fields covers both.
 */
const ofContract = { client_contract_id: CONTRACT, is_template: false, start_date: '2026-07-01' };
/**
 * Builds the rail from a new frame at each call, so a test can add rows and ask again. The empty
 * map means that no session has records.
 */
const rail = (period?: ComparisonPeriod) =>
  buildComparisonRail(frame(), { clientContractId: CONTRACT, period }, new Map());
/**
 * The volume is text, as trainingTotals has to cope with that. Fields in more replace the
 * defaults, the status among them.
 */
const session = (started_at: string, more = {}) => ({
  client_contract_id: CONTRACT,
  status: 'completed',
  started_at,
  total_volume_kg: '1000',
  ...more,
});

// The workout falls on Mondays and Wednesdays, so the default window holds two: Monday the 10th,
// which can be graded, and Wednesday the 12th, which is still running.
beforeEach(() => {
  given('client_contracts', { id: CONTRACT, client_id: CLIENT, status: 'active' });
  given('workout_plans', { id: testId(1), ...ofContract, published_at: '2026-07-01T00:00:00Z' });
  given('workouts', { workout_plan_id: testId(1), rrule: 'FREQ=WEEKLY;BYDAY=MO,WE' });
  // The food plan is inactive and yet applies to the days under test, because nutritionPlansOf
  // doesn't filter on is_active.
  const food = { user_id: null, is_active: false, data: { calories: 2000 } };
  given('nutrition_plans', { id: FOOD_PLAN, ...ofContract, ...food });
});

it('counts the running day in the sums, and in no rate or mean', () => {
  // One in the morning UTC on the 13th is still the evening of the 12th for the client, so this
  // falls on the last day of the window.
  given('workout_sessions', session('2026-08-13T01:00:00Z'));
  given(
    'nutrition_entries',
    { entry_date: '2026-08-11', calories: '2050' },
    { entry_date: '2026-08-12', calories: '300' },
  );
  const { training, adherence, nutrition } = rail();
  expect(training.sessions).toMatchObject({ current: 1, previous: 0, baseline: 'present' });
  expect(training.series).toEqual([0, 0, 0, 0, 0, 0, 1]);
  // Only Monday the 10th is graded, and nothing was done then: 0 of 1. Today's workout is in the
  // sum above but leaves the rate as it is.
  expect(adherence[0]).toMatchObject({
    current: { pct: 0, denominator: 1 },
    series: [null, null, null, null, 0, null, null],
  });
  // Six days are over and one of them, the 11th, has an entry: 1 of 6 is 17%.
  expect(adherence[1]?.current).toEqual({ pct: 17, numerator: 1, denominator: 6 });
  // Today's 300 kcal would pull the mean down to 1175 if the running day were counted.
  expect(nutrition.current).toMatchObject({ avgActual: 2050, hitDays: 1, basisDays: 1 });
});

it('counts a workout that was done ahead of its day where the feed lists it', () => {
  // Planned for Friday the 14th but done on the 12th. Groups, feed and rail all have to use the
  // day it was done.
  given('workout_sessions', session('2026-08-13T01:00:00Z', { scheduled_date: '2026-08-14' }));
  const { groups } = buildPeriodGroups(frame(), {}, new Map());
  const listed = buildFeedPage(frame(), { types: ['workout_session'] }, new Map()).rows;
  expect(groups.find(({ sessionsCompleted }) => sessionsCompleted)?.start).toBe('2026-08-12');
  expect(listed).toMatchObject([{ day: '2026-08-12' }]);
  expect(rail().training).toMatchObject({ sessions: { current: 1 }, readout: { completed: 1 } });
});

it('raises the target by the activity that the plan credits', () => {
  const credit = { activity_allowance_mode: 'add_active', activity_allowance_percent: 80 };
  // Replaces the plan from beforeEach, whose id it has, so the base target is now 1800 and not
  // 2000.
  given('nutrition_plans', { id: FOOD_PLAN, ...ofContract, ...credit, data: { calories: 1800 } });
  given('nutrition_entries', { entry_date: '2026-08-11', calories: 2200 });
  // No activity has been recorded yet, so nothing is credited, and 2200 eaten against 1800 is a
  // miss.
  expect(rail().nutrition.current).toMatchObject({ avgTarget: 1800, hitDays: 0 });
  // Three in the morning UTC on the 12th belongs to the client's 11th, the day of the diary entry.
  // 80% of 500 is 400, which lifts the target from 1800 to 2200.
  given('metric_entries', {
    ...{ metric_key: 'active_energy_kcal', source_type: 'device', source_id: 'watch' },
    ...{ measured_at: '2026-08-12T03:00:00Z', value_number: 500 },
  });
  expect(rail().nutrition.current).toMatchObject({ avgTarget: 2200, hitDays: 1 });
  // Crediting nothing from today on leaves the days before as they were.
  const plan = { ...ofContract, data: { calories: 1800 } };
  const deleted_at = '2026-08-12T12:00:00Z';
  // The first row is the plan as it is now, without credit. The second is its former state, which
  // must still set the target of the 11th; with the present row alone that would fall back to
  // 1800.
  given(
    'nutrition_plans',
    { id: FOOD_PLAN, ...plan, activity_allowance_mode: 'off' },
    { id: pastRowId(FOOD_PLAN, '2026-08-11'), ...plan, ...credit, deleted_at },
  );
  expect(rail().nutrition.current).toMatchObject({ avgTarget: 2200, hitDays: 1 });
});

it('expects no diary before the contract began, nor on a day off', () => {
  given('client_contracts', {
    id: CONTRACT,
    client_id: CLIENT,
    status: 'active',
    start_date: '2026-08-09',
  });
  // An excused day is left out of the denominator altogether and doesn't count as missed.
  given('day_overrides', { override_date: '2026-08-10', feature: 'nutrition', mode: 'skip' });
  given('nutrition_entries', { entry_date: '2026-08-11', calories: 2000 });
  const [, diary] = rail().adherence;
  // The contract starts on the 9th. That day was missed, the 10th is excused, the 11th is logged
  // and the 12th is still running, which leaves 1 of 2. The previous period ends before the start,
  // so it has no rate.
  expect(diary).toMatchObject({
    current: { pct: 50, numerator: 1, denominator: 2 },
    previous: { pct: null },
    series: [null, null, null, 0, null, 100, null],
  });
});

it('expects a diary from the first plan or meal on', () => {
  // All of this window is over, so today plays no part, and it spans the plan's start on 1 July.
  const diary = () =>
    rail({ type: 'custom', from: '2026-06-25', to: '2026-07-02' }).adherence[1]?.current;
  // Just 1 and 2 July are expected, as there is no meal yet and the plan begins on the 1st.
  expect(diary()).toEqual({ pct: 0, numerator: 0, denominator: 2 });
  given('nutrition_entries', { entry_date: '2026-06-30', calories: 2000 });
  // The meal moves the first expected day to 30 June: three days, one of them logged, make 33%.
  expect(diary()).toEqual({ pct: 33, numerator: 1, denominator: 3 });
});

it('expects no diary for a plan that was never in force', () => {
  const plan = { id: FOOD_PLAN, ...ofContract, is_active: false };
  const diaryWith = (state: object) => {
    given('nutrition_plans', { ...plan, ...state });
    return rail().adherence[1]?.current;
  };
  // Inactive and without a start, the plan has no time in force, and no meal was logged either.
  // The rate is then null rather than 0.
  expect(diaryWith({ start_date: null })).toMatchObject({ pct: null });
  const running = { is_active: true, start_date: '2026-08-10' };
  // In force from the 10th, so the 10th and 11th are graded and today isn't.
  expect(diaryWith(running)).toEqual({ pct: 0, numerator: 0, denominator: 2 });
});

it('counts a finished session whose status has not arrived yet', () => {
  const completed_at = '2026-08-10T16:00:00Z';
  // Both sessions have a completed_at. It makes the one in progress count as done, but doesn't
  // turn the cancelled one into a completed one.
  given(
    'workout_sessions',
    session('2026-08-10T15:00:00Z', { status: 'in_progress', completed_at }),
    session('2026-08-09T15:00:00Z', { status: 'cancelled', completed_at }),
  );
  // Monday the 10th is the only graded workout of the window and was done, hence 100%.
  expect(rail()).toMatchObject({
    training: { sessions: { current: 1 }, readout: { completed: 1, abandoned: 1, inProgress: 0 } },
    adherence: [{ current: { pct: 100 } }, {}, {}],
  });
});

it('goes on with what the client was given when a contract was renewed', () => {
  const renewed = testId(7);
  // The old contract is written again as archived, and the new one points back to it through
  // renewed_from_id, starting the day after the old one ended.
  given(
    'client_contracts',
    { id: CONTRACT, client_id: CLIENT, status: 'archived', end_date: '2026-08-09' },
    {
      ...{ id: renewed, client_id: CLIENT, renewed_from_id: CONTRACT },
      ...{ status: 'active', start_date: '2026-08-10' },
    },
  );
  const plan = { ...ofContract, client_contract_id: renewed, published_at: '2026-08-10T00:00:00Z' };
  given('workout_plans', { ...plan, id: testId(2), start_date: '2026-08-10' });
  given('workouts', { workout_plan_id: testId(2), rrule: 'FREQ=WEEKLY;BYDAY=TU' });
  // One session for each contract: Wednesday the 5th under the old plan, Tuesday the 11th under
  // the new one.
  given(
    'workout_sessions',
    session('2026-08-05T15:00:00Z'),
    session('2026-08-11T15:00:00Z', { client_contract_id: renewed }),
  );
  const period = { type: 'custom', from: '2026-08-03', to: '2026-08-12' } as const;
  // The figures must not depend on which of the two contracts is asked for.
  for (const clientContractId of [CONTRACT, renewed]) {
    const { training, adherence } = buildComparisonRail(
      frame(),
      { clientContractId, period },
      new Map(),
    );
    expect(training.sessions.current).toBe(2);
    // Two Mondays and a Wednesday of the old plan, a Tuesday of the new one.
    expect(adherence[0]?.current).toEqual({ pct: 50, numerator: 2, denominator: 4 });
  }
});

it('has no figures for an empty window, and refuses an endless one', () => {
  // The end lies before the start, so the window has no days. Sums and rates must then be null,
  // not 0.
  const { training, adherence } = rail({ type: 'custom', from: '2026-08-10', to: '2026-08-01' });
  expect(training).toMatchObject({ sessions: { current: null }, readout: null, series: [] });
  expect(adherence.map((card) => card.current.pct)).toEqual([null, null, null]);
  // A mistyped year makes a window of more than 600,000 days, which loadContext refuses before it
  // loads any of them.
  expect(() => rail({ type: 'custom', from: '0202-08-10', to: '2026-08-01' })).toThrow('ten years');
});

it('drops the readout, and only that, for a status it does not know', () => {
  given(
    'workout_sessions',
    session('2026-08-10T15:00:00Z'),
    session('2026-08-11T15:00:00Z', { status: 'in-progress' }),
  );
  // The spelling with a hyphen is counted as in progress, but that session isn't listed among the
  // recent ones.
  expect(rail().training.readout).toMatchObject({
    completed: 1,
    inProgress: 1,
    recentSessions: [{ day: '2026-08-10' }],
  });
  // An unknown status costs the whole readout. The sum of sessions stays, as it asks only whether
  // a session is completed.
  given('workout_sessions', session('2026-08-11T15:00:00Z', { status: 'paused' }));
  expect(rail().training).toMatchObject({ readout: null, sessions: { current: 1 } });
});

it('compares a metric from all its readings, those in check-ins too', () => {
  const reading = (metric_key: string, measured_at: string, value_number: number) => ({
    metric_key,
    measured_at,
    value_number,
    source_type: 'manual',
  });
  // So many readings of another metric would push out the older weight if the entries were read up
  // to some row limit.
  given('metric_entries', ...Array(2100).fill(reading('mood', '2026-08-11T15:00:00Z', 3)));
  // The first weight lies in the previous period, the second on the evening of the 12th, so the
  // difference is 78 - 80 = -2. As the last metric measured, weight also comes first among the
  // cards.
  given('metric_entries', reading('body_weight', '2026-08-01T15:00:00Z', 80), {
    ...reading('body_weight', '2026-08-13T01:00:00Z', 78),
    source_type: 'survey',
  });
  expect(rail().metrics[0]).toMatchObject({
    latestValue: 78,
    comparison: { value: { delta: -2 } },
    trend: { trend: 'down' },
  });
});

it('compares the water of whole days, and shows what was drunk so far', () => {
  const drunk = (day: string, value_number: number) => ({
    ...{ metric_key: 'daily_water_ml', source_type: 'manual', value_number },
    measured_at: `2026-08-${day}T15:00:00Z`,
  });
  // One whole day in each period, both with 2500, and 250 so far today. Counting today would show
  // a drop, while the latest value must still be 250.
  given('metric_entries', drunk('01', 2500), drunk('11', 2500), drunk('12', 250));
  expect(rail().metrics[0]).toMatchObject({
    latestValue: 250,
    comparison: { value: { current: 2500, delta: 0 } },
    trend: { trend: 'flat' },
  });
});

it('counts the days on which a yes/no metric was answered', () => {
  const answer = (measured_at: string, value_boolean: boolean) => ({
    metric_key: 'nutrition_logged',
    measured_at,
    value_boolean,
    source_type: 'manual',
  });
  // The two answers of the 11th make one day, and the "no" of the 12th counts as an answer too.
  // The one on the 1st lies in the previous period, so daysWithData is 2.
  given(
    'metric_entries',
    answer('2026-08-11T15:00:00Z', true),
    answer('2026-08-11T17:00:00Z', true),
    answer('2026-08-12T15:00:00Z', false),
    answer('2026-08-01T15:00:00Z', true),
  );
  expect(rail().metrics[0]).toMatchObject({
    latestBoolean: false,
    comparison: { value: { current: null }, daysWithData: 2 },
  });
});

it("takes the server's mean calories for complete weeks only", () => {
  given(
    'nutrition_entries',
    { entry_date: '2026-08-04', calories: 2000 },
    { entry_date: '2026-08-11', calories: 2000 },
  );
  // One summary has a time in week_start and the other a plain day, and both must be read. The
  // second is for the running week, where it must not be used.
  given(
    'client_weekly_summaries',
    ...['2026-08-03T00:00:00Z', '2026-08-10'].map((week_start) => ({
      week_start,
      avg_calories_per_day: '2100',
    })),
  );
  const { groups } = buildPeriodGroups(
    frame(),
    { period: { type: 'rolling', days: 28 } },
    new Map(),
  );
  // Groups come newest first. The running week has had Monday's workout and has Wednesday's due
  // today, hence 1 and 2. The week of the 3rd is outside the band with the server's 2100 against
  // 2000, though its logged day was a hit. The week before has no diary, so its band is null.
  expect(groups.slice(0, 3)).toMatchObject([
    { source: 'local', kcalWithinBand: true, sessionsPlanned: 1, sessionsPlannedIncludingToday: 2 },
    { source: 'weekly_rollup', avgKcal: 2100, kcalWithinBand: false, kcalHitDays: 1 },
    { source: 'local', avgKcal: null, kcalWithinBand: null },
  ]);
});

it('shows what was due on the last known day, and grades it as little as a running one', () => {
  const [lastKnownDay, next] = ['2026-08-10', '2026-08-11'];
  // Nothing is known after Monday the 10th, so the window ends there and that day takes the place
  // of today.
  const client = { ...frame(), lastKnownDay, unknownDays: [lastKnownDay, next] };
  given('supplement_plans', { id: testId(5), start_date: '2026-08-01' });
  given('supplement_plan_items', { plan_id: testId(5), scheduled_times: ['08:00', '20:00'] });
  const period = { type: 'rolling', days: 7 } as const;
  // The workout and both doses of the 10th appear only in the fields that include today. Nothing
  // is graded, so the supplement rate is null.
  expect(buildPeriodGroups(client, { period }, new Map()).groups[0]).toMatchObject({
    ...{ start: lastKnownDay, sessionsPlanned: null, sessionsPlannedIncludingToday: 1 },
    ...{ supplementScheduled: 0, supplementScheduledIncludingToday: 2, supplementPct: null },
  });
  const { adherence } = buildComparisonRail(client, { clientContractId: CONTRACT }, new Map());
  // The seven days up to the 10th hold two planned workouts: Wednesday the 5th, which is graded,
  // and the 10th, which isn't.
  expect(adherence[0]).toMatchObject({ current: { denominator: 1 }, activeInWindow: true });
});

it('lists as open what was due before today, and nobody has called off', () => {
  // Only the first is overdue. The second is due on the client's own today, the third later, and
  // the fourth was cancelled.
  given(
    'tasks',
    { client_id: CLIENT, due_date: '2026-08-11' },
    { client_id: CLIENT, due_date: '2026-08-12', title: 'Due on the evening of a trainer abroad' },
    { client_id: CLIENT, due_date: '2026-08-14T00:00:00Z' },
    { client_id: CLIENT, due_date: '2026-08-10', status: 'cancelled' },
  );
  const asked = { client_contract_id: CONTRACT, created_at: '2026-07-01T08:00:00Z' };
  // The first two surveys yield nothing, one being inactive and the other deleted. The third is
  // due daily from the 9th, the fourth just on the 8th.
  given(
    'surveys',
    { ...asked, id: testId(5), is_active: false, specific_dates: ['2026-08-10'] },
    { ...asked, id: testId(6), is_active: true, deleted_at: '2026-08-09T08:00:00Z' },
    {
      ...asked,
      id: testId(7),
      is_active: true,
      rrule_string: 'FREQ=DAILY',
      start_date: '2026-08-09',
    },
    { ...asked, id: testId(8), is_active: true, specific_dates: ['2026-08-08'] },
  );
  // The client has never opened that of the 10th.
  given('survey_completions', {
    scheduled_date: '2026-08-11',
    status: 'skipped',
    survey_id: testId(7),
  });
  // On the 8th the daily survey takes the place of the one planned, so it is open there although
  // its own schedule starts a day later.
  const instead = { mode: 'replace', payload: { survey_id: testId(7) } };
  given(
    'day_overrides',
    { feature: 'survey', mode: 'skip', override_date: '2026-08-09' },
    { feature: 'survey', ...instead, override_date: '2026-08-08' },
  );
  // Only the goal of the 2nd is open: the others were completed or abandoned.
  given(
    'client_goals',
    { deadline: '2026-08-01', status: 'completed' },
    { deadline: '2026-08-02' },
    { deadline: '2026-08-03', status: 'abandoned' },
  );
  // The inactive plan and the unpublished draft must not appear. The last two start in the future
  // and are given in the wrong order, to show that the result is sorted.
  given(
    'workout_plans',
    { ...ofContract, published_at: '2026-07-01T00:00:00Z', is_active: false },
    { ...ofContract, created_by: testId(3), name: "A trainer's draft" },
    { ...ofContract, created_by: CLIENT, name: 'Their own' },
    { ...ofContract, published_at: '2026-06-30T00:00:00Z', start_date: '2026-09-14' },
    { ...ofContract, published_at: '2026-06-30T00:00:00Z', start_date: '2026-08-17' },
  );
  const off = { is_active: false, updated_at: '2026-08-10T08:00:00Z' };
  given('nutrition_plans', { id: FOOD_PLAN, ...ofContract, ...off });
  // toMatchObject also compares the length of arrays, so a row that should have been left out
  // fails the test. The running plan has no startDate, the coming ones follow by their start, and
  // the client's own is last. For surveys, the 11th was skipped, the 9th called off and the 12th
  // is still today.
  expect(buildStatusRail(frame(), 'America/New_York')).toMatchObject({
    currentPlans: [
      { id: testId(1), startDate: null },
      { startDate: '2026-08-17' },
      { startDate: '2026-09-14' },
      { name: 'Their own' },
    ],
    openItems: {
      unansweredSurveys: [
        { survey_id: testId(7), scheduled_date: '2026-08-10' },
        { survey_id: testId(7), scheduled_date: '2026-08-08' },
      ],
      overdueTasks: [{ due_date: '2026-08-11' }],
      overdueGoals: [{ deadline: '2026-08-02' }],
    },
  });
});

// Numbers out of range are pulled back to the nearest limit, and days given as text are accepted.
// 30 February is no calendar day, so that whole period is refused rather than moved into March.
it.each([
  [
    { type: 'rolling', days: '900.5' },
    { type: 'rolling', days: 366 },
  ],
  [
    { type: 'iso_week', offset: -2 },
    { type: 'iso_week', offset: 0 },
  ],
  [{ type: 'custom', from: '2026-02-30', to: '2026-03-05' }, undefined],
  [{ type: 'phase', phaseId: ' ' }, undefined],
])('reads the period %j', (raw, expected) => expect(parsePeriod(raw)).toEqual(expected));

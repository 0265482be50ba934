/*
 * Runs the analytics service against a test store and checks two things: when a result is shared,
 * kept, repeated, refused or published, and what figures come out of given rows. The clock stands
 * at noon on Wednesday, 14 October 2026 in Denver, where the client lives, and expected ages in
 * days count back from there unless a test moves the time. Rows go in through `add`, and each call
 * of `setUp` builds a new service over the same store.
 */
import { randomUUID } from 'node:crypto';
import { alertsNaming } from '@shared/analytics/client-alerts';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { MirrorReader } from '../persistence/reader/mirror-reader';
import { eachTestStore } from '../persistence/testing/each-test-store';
import { AnalyticsService } from './analytics-service';

const mirror = eachTestStore();
const [client, companyId, contract] = [randomUUID(), randomUUID(), randomUUID()];
const LIVE = { liveRead: true };

/**
 * The given row comes last, so a test can set its own `id`. Storing an id again is how a test
 * changes a row.
 */
function add(table: string, row: object): string {
  const stored = { id: randomUUID(), company_id: companyId, ...row };
  mirror.store.storeRows(table, [stored]);
  return stored.id;
}

const addNote = () => add('client_notes', { user_id: client });

function setUp() {
  // Read anew through `identity()`, so changing this object signs the user out in the middle of a
  // computation.
  const session = { identity: 'trainer' };
  const reader = new MirrorReader(mirror.store);
  const publish = vi.fn(async () => {});
  const service = new AnalyticsService({
    reader,
    premises: {
      identity: () => session.identity,
      scopeRevision: () => mirror.store.getAnalyticsScopeRevision(),
      inputRevision: (id) => mirror.store.getAnalyticsInputRevision(id),
    },
    catalogRevision: () => mirror.store.getAnalyticsCatalogRevision(),
    sessionCompanyId: () => companyId,
    publish,
  });
  /** A progress listener that interferes with the first so many computations, half-way through. */
  const during = (times: number, act: () => unknown) => {
    // The count falls only when progress stands at 40, because `&&` stops before it otherwise.
    // With `times` at 1 the first computation is disturbed and a repeated one runs through.
    let left = times;
    return ({ percent }: { percent: number }) => void (percent === 40 && left-- > 0 && act());
  };
  const rows = vi.spyOn(reader, 'rows');
  // A computation is recognised by its read of `profiles`, so this count stays right only while
  // each computation reads that table once.
  const computations = () => rows.mock.calls.filter(([table]) => table === 'profiles').length;
  return { service, session, reader, publish, during, computations };
}

beforeEach(() => {
  // Without fake timers this replaces only the date, so real timers go on running. 18:00 UTC is
  // 12:00 in Denver, and the contract has 10 days left.
  vi.setSystemTime('2026-10-14T18:00:00Z');
  add('profiles', { id: client, unit_system: 'metric', timezone: 'America/Denver' });
  add('client_contracts', {
    id: contract,
    client_id: client,
    status: 'active',
    end_date: '2026-10-24',
  });
});
afterEach(() => {
  vi.useRealTimers();
});

describe('computations', () => {
  it('are shared while they run, and kept until the rows or the day change', async () => {
    const { service, computations, publish } = setUp();
    const read = () => service.computeClientAnalytics(client, LIVE);
    const [first, joined] = await Promise.all([read(), read()]);
    expect(joined).toEqual(first);
    expect(joined.contract).not.toBe(first.contract);
    await read();
    expect(computations()).toBe(1);

    addNote();
    // 05:59 UTC is still 23:59 on the 14th in Denver, so 10 days remain; two minutes later the
    // 15th has begun there and 9 remain. No row changes between these two reads, so only the day
    // can have renewed the result.
    vi.setSystemTime('2026-10-15T05:59:00Z');
    expect(await read()).toMatchObject({
      communication: { notes: { total: 1 } },
      contract: { daysRemaining: 10 },
    });
    vi.setSystemTime('2026-10-15T06:01:00Z');
    expect((await read()).contract.daysRemaining).toBe(9);
    expect(publish).not.toHaveBeenCalled();
  });

  it('are renewed when the exercises change that they name', async () => {
    const exercise = { id: randomUUID(), name: 'Squat' };
    add('exercises', exercise);
    const workout_session_id = add('workout_sessions', {
      user_id: client,
      status: 'completed',
      started_at: '2026-10-13T18:00:00Z',
    });
    const workout_session_exercise_id = add('workout_session_exercises', {
      workout_session_id,
      exercise_id: exercise.id,
    });
    add('workout_session_sets', {
      workout_session_exercise_id,
      status: 'completed',
      actual_weight_kg: 100,
      actual_reps: 5,
    });
    const { service } = setUp();
    const recordNames = async () => {
      const { workout } = await service.computeClientAnalytics(client, LIVE);
      return workout.intensity.personalRecords.map((record) => record.exercise);
    };
    expect(await recordNames()).toEqual(['Squat']);
    // The same id with a new name, while no row of the session changes. The second read comes from
    // the same service and must not repeat the kept name.
    add('exercises', { ...exercise, name: 'Back squat' });
    expect(await recordNames()).toEqual(['Back squat']);
  });

  type Setup = ReturnType<typeof setUp>;

  // Each row gives the number of computations disturbed at 40 percent, the disturbance, the
  // options and the outcome. A live read survives one change of rows or consent because it is
  // computed again, and fails with `inputs` when the rows change a second time; under `skipCache`
  // the first change is already too much. Clearing this client's cache or signing out ends the
  // read with a reason of its own, whereas clearing another client's has no effect.
  it.each([
    ['a change of rows', 1, addNote, LIVE, 'done'],
    ['a change of consent', 1, () => mirror.store.moveAnalyticsScope(), LIVE, 'done'],
    ['a second change of rows', 2, addNote, LIVE, 'inputs'],
    ['a change of rows under a refresh', 1, addNote, { skipCache: true }, 'inputs'],
    ['a cleared cache', 1, ({ service }: Setup) => service.clearClientCache(client), LIVE, 'cache'],
    [
      "another client's cleared cache",
      2,
      ({ service }: Setup) => service.clearClientCache('other'),
      LIVE,
      'done',
    ],
    [
      'a sign-out',
      1,
      ({ session }: Setup) => Object.assign(session, { identity: '' }),
      LIVE,
      'identity',
    ],
  ])('meet %s', async (_, times, act, options, outcome) => {
    const setup = setUp();
    const read = setup.service.computeClientAnalytics(
      client,
      options,
      setup.during(times, () => act(setup)),
    );
    expect(
      await read.then(
        () => 'done',
        (error) => error.reason,
      ),
    ).toBe(outcome);
    expect(setup.publish).not.toHaveBeenCalled();
  });

  it('with a failed query are returned, but neither kept nor published', async () => {
    const { service, reader, publish } = setUp();
    // Only the first `collect` fails. Had that partial result been kept, the second read would
    // have been served from it and nothing would have been published.
    vi.spyOn(reader, 'collect').mockRejectedValueOnce(new Error('disk'));
    await service.computeClientAnalytics(client);
    expect(publish).not.toHaveBeenCalled();
    await service.computeClientAnalytics(client);
    expect(publish).toHaveBeenCalledOnce();
  });
});

describe('figures', () => {
  const figures = () => setUp().service.computeClientAnalytics(client, LIVE);
  const measure = (measured_at: string, value_number: number | null, more = {}) =>
    add('metric_entries', {
      user_id: client,
      metric_key: 'metric_jump',
      measured_at,
      value_number,
      ...more,
    });

  it('of a client without rows are empty, not poor', async () => {
    const analytics = await figures();
    expect(analytics.engagement).toMatchObject({
      score: 0,
      hasData: false,
      components: { workoutCompletion: null },
    });
    expect(analytics.workout.summary).not.toHaveProperty('daysSinceLastWorkout');
    // `JSON.stringify` writes NaN as null, which would hide it, so the replacer turns it into text
    // that can be found.
    expect(
      JSON.stringify(analytics, (_, value) => (Number.isNaN(value) ? 'NaN' : value)),
    ).not.toContain('NaN');
  });

  // Cancelled and skipped sessions drop out of both figures: one completed of the two that were
  // begun gives 50, and the abandoned one is the single incomplete workout.
  it('take no session that was called off for one that was begun', async () => {
    for (const status of ['completed', 'abandoned', 'cancelled', 'skipped'])
      add('workout_sessions', { user_id: client, status, started_at: '2026-10-01T12:00:00Z' });
    const { workout } = await figures();
    expect(workout).toMatchObject({
      summary: { adherenceRate: 50 },
      patterns: { incompleteWorkouts: 1 },
    });
  });

  it('count what is written to the client, and not the talk of a group', async () => {
    for (const is_group of [false, true]) {
      const conversation_id = add('chat_conversations', { is_group });
      add('chat_conversation_participants', { conversation_id, user_id: client });
      // The group message is the newer one. If it counted, the total would be 2 and the last
      // message 0 days old instead of 10.
      const day = is_group ? '14' : '04';
      add('chat_messages', { conversation_id, created_at: `2026-10-${day}T12:00:00Z` });
    }
    const { communication } = await setUp().service.computeClientAnalytics(client, LIVE);
    expect(communication.messages).toMatchObject({ total: 1, daysSinceLastMessage: 10 });
  });

  it('say that measurements are not shared rather than that there are none', async () => {
    const { service } = setUp();
    const isWithheld = async () =>
      (await service.computeClientAnalytics(client, LIVE)).progress.summary.isWithheld;
    const share = (category: string, more = {}) =>
      add('health_data_consent', { user_id: client, category, granted_at: '2026-01-01', ...more });
    expect(await isWithheld()).toBe(true);
    const vitals = share('vitals', { granted_at: null });
    expect(await isWithheld()).toBe(true);
    share('vitals', { id: vitals });
    const id = share('body');
    // Photos are no measurements.
    share('media_body', { revoked_at: '2026-10-14T12:00:00Z' });
    expect(await isWithheld()).toBe(false);
    // With body revoked, the remaining grant for vitals is not enough. A stored measurement then
    // outweighs the missing consent: where there is something to show, nothing is called withheld.
    share('body', { id, revoked_at: '2026-10-14T12:00:00Z' });
    expect(await isWithheld()).toBe(true);
    measure('2026-10-12T18:00:00Z', 1);
    expect(await isWithheld()).toBe(false);
  });

  it('hold no silent watch against a client who shares nothing of it', async () => {
    const { service } = setUp();
    add('profiles', { id: client, last_health_sync_at: '2026-10-01T12:00:00Z' });
    const alerts = async () => alertsNaming(await service.computeClientAnalytics(client, LIVE));
    expect(await alerts()).not.toContain('health-sync-stale');
    add('health_data_consent', { user_id: client, category: 'body', granted_at: '2026-01-01' });
    expect(await alerts()).toContain('health-sync-stale');
  });

  it("grade the plans of the client's contracts, and no drafts", async () => {
    // The draft asks for a workout every day. If it were graded, more than three would have been
    // due and two plans would be active.
    for (const [published_at, rrule] of [
      ['2026-09-01T09:00:00Z', 'FREQ=WEEKLY;BYDAY=MO,WE'],
      [null, 'FREQ=DAILY'],
    ]) {
      const workout_plan_id = add('workout_plans', {
        client_contract_id: contract,
        published_at,
        created_at: '2026-09-01T09:00:00Z',
      });
      add('workouts', { workout_plan_id, rrule });
    }
    add('nutrition_plans', {
      client_contract_id: contract,
      is_active: true,
      start_date: '2026-09-01',
    });
    // Monday evening in Denver.
    add('workout_sessions', {
      user_id: client,
      status: 'completed',
      started_at: '2026-10-13T02:00:00Z',
    });
    add('nutrition_entries', { user_id: client, entry_date: '2026-10-10' });
    const { risks, riskLevel, activePlanCount, nutrition } = await figures();
    // The last indicator holds the measured fact: the end of the contract, the 4 days from 10 to
    // 14 October, and one workout done of three due.
    expect(risks.map(({ type, indicators }) => [type, indicators.at(-1)])).toEqual([
      ['contract_days_left', '2026-10-24'],
      ['logging_gap', '4 d'],
      ['training_miss', '1/3'],
    ]);
    expect([riskLevel, activePlanCount, nutrition.activePlans]).toEqual(['critical', 1, 1]);
  });

  it("count the days of own entries on the client's calendar, and none of a sensor or trainer", async () => {
    // Noon and 20:00 on 12 October in Denver, though the second is already the 13th in UTC. They
    // make one day of 30 and a longest streak of 1, which is over because no own entry follows.
    measure('2026-10-12T18:00:00Z', 1);
    measure('2026-10-13T02:00:00Z', 1);
    measure('2026-10-10T18:00:00Z', 1, { source_type: 'device' });
    measure('2026-10-14T12:00:00Z', 1, { source_type: 'trainer' });
    const { riverezu } = await setUp().service.computeClientPillars(client, companyId, true);
    expect(riverezu).toMatchObject({ series: [], axes: { 1: { done: 1, total: 30 } } });
    const tracking = (await figures()).streaks.find(({ type }) => type === 'progress-tracking');
    expect(tracking).toMatchObject({ current: 0, longest: 1 });
  });

  it('begin a trend of sleep with a whole night, which started on the evening before', async () => {
    add('health_data_consent', { user_id: client, category: 'sleep', granted_at: '2026-01-01' });
    const slept = (measured_at: string, minutes: number) =>
      measure(measured_at, minutes, {
        metric_key: 'sleep_asleep_min',
        source_type: 'health_connect',
      });
    // 22:00 and 02:00 in Denver belong to one night, 240 + 180 = 420 minutes; the third reading
    // starts at 23:00 on the next evening. Without the part before midnight the trend would begin
    // with a false 180.
    slept('2026-07-17T04:00:00Z', 240);
    slept('2026-07-17T08:00:00Z', 180);
    slept('2026-07-18T05:00:00Z', 410);
    const [trend] = (await figures()).progress.trends;
    expect(trend?.history.map(({ value }) => value)).toEqual([420, 410]);
  });

  // A gap of 27 days is reported and one of 28 is not. In the third row the entry dated tomorrow
  // is passed over, and the midnight timestamp counts as 9 October, 5 days ago, although in Denver
  // it was still the 8th.
  it.each([
    [['2026-09-17'], [27]],
    [['2026-09-16'], []],
    [['2026-10-09T00:00:00Z', '2026-10-15'], [5]],
  ])('find in a diary of %j the gaps %j', async (days, gaps) => {
    for (const entry_date of days) add('nutrition_entries', { user_id: client, entry_date });
    const { risks } = await figures();
    expect(risks.filter(({ type }) => type === 'logging_gap').map(({ value }) => value)).toEqual(
      gaps,
    );
  });

  // From 100 by way of 98 to 90: 2 of 10 are done, hence the 20 percent in the cases below that
  // keep these values.
  const falling = {
    start_value: 100,
    current_value: 98,
    target_value: 90,
    linked_metric_keys: 'metric_jump',
  };

  // The readings of 100 on 1 October and 98 on 11 October fall by 0.2 a day, which reaches 90
  // around 20 November: in time for 1 December, too slow for 1 November. A goal entered on 5
  // October has only the second reading after it, so no pace can be told. For the goal already
  // over, the line would have come to 97.6 on its last day, below 97.7, but the value reached is
  // 98, so it stays off pace.
  it.each([
    ['in time', { deadline: '2026-12-01' }, { onPace: true, progressPercent: 20 }, ['on-track']],
    [
      'too slow',
      { deadline: '2026-11-01' },
      { onPace: false, daysSinceLastEntry: 3 },
      ['off-pace'],
    ],
    [
      'new, and measured once since',
      { deadline: '2026-11-01', entry_date: '2026-10-05' },
      { onPace: null },
      [],
    ],
    ['given up', { deadline: '2026-11-01', status: 'abandoned' }, { onPace: null }, []],
    [
      'over, however close the trend came',
      { deadline: '2026-10-13', target_value: 97.7 },
      { onPace: false },
      ['off-pace'],
    ],
    [
      'never measured',
      { deadline: '2026-11-01', linked_metric_keys: 'mood' },
      { onPace: null },
      ['no-recent-data'],
    ],
    [
      'followed by a watch, whose readings only the server keeps, since a pulse was typed',
      { deadline: '2026-11-01', linked_metric_keys: 'resting_hr_bpm' },
      { daysSinceLastEntry: 43, progressPercent: 20 },
      [],
    ],
    [
      'about steps, which nobody has counted for months',
      { deadline: '2026-11-01', linked_metric_keys: 'steps' },
      { daysSinceLastEntry: null, progressPercent: 20 },
      ['no-recent-data'],
    ],
    [
      'passed, by hand',
      { current_value: 89, linked_metric_keys: null },
      { progressPercent: 110 },
      ['goal-exceeded', 'manual-only'],
    ],
    [
      'locked',
      { deadline: '2026-11-01', consent_state: 'consent_missing' },
      { progressPercent: null, onPace: null, recentValues: [] },
      [],
    ],
    [
      'a race that was about weight before',
      { deadline: '2026-11-01', goal_kind: 'race' },
      { progressPercent: null, onPace: null, targetValue: null },
      [],
    ],
    [
      'for the sum of a month',
      { deadline: '2026-11-01', reducer: 'sum', reducer_window_days: 30 },
      { onPace: null, metricKey: 'metric_jump' },
      [],
    ],
    [
      'for the water of each day, which was always reached until today',
      {
        ...{ deadline: '2026-11-01', linked_metric_keys: 'daily_water_ml' },
        ...{ start_value: 0, current_value: 500, target_value: 2000 },
      },
      { onPace: null, progressPercent: 25, metricKey: 'daily_water_ml' },
      [],
    ],
    [
      'for a weight that only the server has, beside the water of each day',
      { deadline: '2026-11-01', linked_metric_keys: '["body_weight","daily_water_ml"]' },
      { onPace: null, progressPercent: 20, metricKey: 'daily_water_ml' },
      [],
    ],
  ])('of a goal that is %s', async (_, goal, expected, flags) => {
    add('client_goals', { user_id: client, ...falling, ...goal });
    measure('2026-09-01T12:00:00Z', 62, { metric_key: 'resting_hr_bpm' });
    // The index is the last digit of the day: 2600 on 10 October and 2500 on 11 October, both
    // above the 2000 of the water goal.
    for (const [day, value] of [2600, 2500].entries())
      measure(`2026-10-1${day}T12:00:00Z`, value, { metric_key: 'daily_water_ml' });
    measure('2026-10-01T12:00:00Z', 100);
    measure('2026-10-11T12:00:00Z', 98);
    // An entry without a number is no reading: the last one stays that of 11 October, 3 days ago,
    // not 2.
    measure('2026-10-12T12:00:00Z', null);
    const [bridge] = (await setUp().service.computeBridges(client, companyId)).bridges;
    expect(bridge).toMatchObject(expected);
    expect(bridge?.flags.map(({ type }) => type)).toEqual(flags);
  });

  // The first pair comes from 14 above the target to 3 above it. The second begins beyond the
  // target already and the third moves away from it, so neither earns anything.
  it.each([
    [[104, 93], 1],
    [[89, 80], 0],
    [[93, 104], 0],
  ])('of a client who is to fall to 90 find in %j achievements: %i', async (values, count) => {
    add('client_goals', { user_id: client, ...falling });
    for (const [day, value] of values.entries()) measure(`2026-10-0${day + 1}T12:00:00Z`, value);
    expect((await figures()).achievements).toHaveLength(count);
  });

  // The answers start on 20 September, one a day. The change runs from the first to the last, so
  // 10 and 12 give 20.0 and 10 and 8 give -20.0; two answers are too few for a trend. In the last
  // row 10 and 12 would again give a rise, beside a trend that declines.
  it.each([
    [[10, 12], 'insufficient-data', ['stale-metric']],
    [[10, 10, 11], 'stable', ['stale-metric']],
    [[10, 12, 12], 'improving', ['stale-metric', 'improving-trend 20.0']],
    [[10, 8, 8], 'declining', ['stale-metric', 'declining-trend -20.0']],
    // The last answer is higher than before, which the sentence about a decline leaves out.
    [[10, 10, 6, 12], 'declining', ['stale-metric', 'declining-trend']],
  ])('of the survey answers %j of three weeks ago', async (values, trend, insights) => {
    const metric_id = add('progress_metrics', { name: 'Sprung' });
    for (const [day, value] of values.entries()) {
      measure(`2026-09-2${day}T12:00:00Z`, value, { metric_id, source_type: 'survey' });
    }
    const result = await setUp().service.computeSurveyMetrics(client, companyId);
    expect(result.trends).toMatchObject([{ trend }]);
    expect(
      result.insights.map(({ type, params }) => [type, params.change ?? []].flat().join(' ')),
    ).toEqual(insights);
    // Nobody knows whether a rise is good: the question may have been about pain.
    expect(result.insights.filter(({ severity }) => severity === 'warning')).toHaveLength(1);
  });

  // The check-in is due on Tuesdays, last on 13 October, which is yesterday. The warning counts
  // days since the last answer: 8 from 6 October, 43 from 1 September. Without any answer it
  // counts from 15 September, the first Tuesday within the 30 days asked for, hence 29. A check-in
  // due today is still open, and one on a day off is not missed.
  it.each<[string, answered: string[], warnings: number[], more?: { now?: string; off?: string }]>([
    ['answered the last one', ['2026-10-13'], []],
    ['missed one, and answered since', ['2026-09-15', '2026-10-13'], []],
    ['is asked again today', ['2026-10-06'], [], { now: '2026-10-13T21:00:00Z' }],
    ['was off when the last one was due', ['2026-10-06'], [], { off: '2026-10-13' }],
    ['did not answer yesterday', ['2026-10-06'], [8]],
    ['answered on a day off', ['2026-10-13'], [], { off: '2026-10-13' }],
    ['has been silent for weeks', ['2026-09-01'], [43]],
    ['has never answered', [], [29]],
  ])('warns of a weekly check-in when the client %s', async (_, answered, warnings, more = {}) => {
    if (more.now) vi.setSystemTime(more.now);
    const survey_id = add('surveys', {
      ...{ client_contract_id: contract, name: 'Check-in', is_active: true },
      ...{ rrule_string: 'FREQ=WEEKLY;BYDAY=TU', start_date: '2026-08-04' },
      created_at: '2026-08-01T12:00:00Z',
    });
    for (const day of answered) {
      const completion = { user_id: client, survey_id, status: 'COMPLETED', scheduled_date: day };
      add('survey_completions', { ...completion, completed_at: `${day}T20:00:00Z` });
    }
    const off = { user_id: client, feature: 'survey', mode: 'skip', override_date: more.off };
    if (more.off) add('day_overrides', off);
    const { insights, completionRates } = await setUp().service.computeSurveyMetrics(
      client,
      companyId,
      30,
    );
    expect(insights.map(({ params }) => params.count)).toEqual(warnings);
    expect(completionRates[0]?.lastCompletedDate?.slice(0, 10)).toBe(answered.at(-1));
  });

  it('asks nobody for a weight in a check-in who stands on a scale', async () => {
    const metric_key = 'body_weight';
    const metric_id = add('progress_metrics', { name: 'Gewicht', metric_key });
    const weigh = (day: string, source_type: string) =>
      measure(`${day}T12:00:00Z`, 80, { metric_id, metric_key, source_type });
    // An answer 24 days old is stale, until the reading of 10 October for the same metric, though
    // from another source, makes the question needless.
    weigh('2026-09-20', 'survey');
    const types = async () =>
      (await setUp().service.computeSurveyMetrics(client, companyId)).insights.map(
        ({ type }) => type,
      );
    expect(await types()).toEqual(['stale-metric']);
    weigh('2026-10-10', 'manual');
    expect(await types()).toEqual([]);
  });
});

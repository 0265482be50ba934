/*
 * Checks with random clients that separate calculations over the same stored rows agree. Each
 * generated client is written to the store with a contract, plans, sessions, days off, doses and
 * meals; then the analytics service, the comparison rail, the period groups and the feed read them
 * back. No expected figures are worked out here: the results are only compared with each other, so
 * the test shows agreement and not that a number is right.
 */
import { installDesktop } from '@main/platform/current';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { addDays } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import type { ComparisonPeriod } from '@shared/days/timeframe';
import { firstInstantOfDay } from '@shared/days/zoned-clock';
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { clientFrame } from '../activity/client-frame';
import { buildFeedPage } from '../activity/feed/feed-page';
import { buildComparisonRail } from '../activity/rails/comparison-rail';
import { buildPeriodGroups } from '../activity/rails/period-groups';
import { AnalyticsService } from './analytics-service';
import { eachCompany } from './testing/each-company';

const { companyId, add, mirror, premises, reader } = eachCompany();

/**
 * Two weekday pairs without a common day, so no date is due for both workouts.
 */
const WEEKLY = ['MO,TH', 'TU,SA'];
const PERIOD = { type: 'rolling', days: 30 } as const;

const oneOf = fc.constantFrom;
/**
 * Sessions lie up to 35 days back, so some fall outside the 30 days compared. They begin yesterday
 * at the latest, since an hour of up to 23 could still lie ahead on the current day.
 */
const aSession = fc.record({
  daysAgo: fc.integer({ min: 1, max: 35 }),
  hour: fc.integer({ min: 0, max: 23 }),
  /** It may be begun before or after the day for which it was planned. */
  planned: fc.option(fc.integer({ min: -2, max: 12 })),
  workout: fc.option(oneOf(0, 1)),
  status: oneOf('completed', 'completed', 'in_progress', 'cancelled', 'planned', null),
  /** The status may not have followed yet. */
  finished: fc.boolean(),
});
const daysAgo = fc.integer({ min: 0, max: 40 });
/**
 * Covers what the plan does not foresee: a dose at 12:00 or without a time, and a status in either
 * case. The same dose may also be drawn twice.
 */
const aDose = fc.record({
  daysAgo,
  scheduled_time: oneOf('08:00', '20:00', '12:00', null),
  status: oneOf('COMPLETED', 'completed', 'SKIPPED'),
});
const aClient = fc.record({
  timezone: oneOf('Pacific/Auckland', 'America/Los_Angeles', 'Europe/Berlin'),
  status: oneOf('active', 'paused', 'terminated'),
  begun: fc.integer({ min: 1, max: 60 }),
  ends: fc.option(fc.integer({ min: -10, max: 10 })),
  sessions: fc.array(aSession, { maxLength: 12 }),
  daysOff: fc.array(fc.integer({ min: 0, max: 30 }), { maxLength: 3 }),
  doses: fc.array(aDose, { maxLength: 12 }),
  meals: fc.array(daysAgo, { maxLength: 12 }),
});

it('analytics, the overview and the feed count the same workouts and doses of a client', async () => {
  installDesktop(createStandInDesktop());
  const check = async (client: typeof aClient extends fc.Arbitrary<infer T> ? T : never) => {
    const { timezone, status, begun, ends, sessions, daysOff, doses, meals } = client;
    const today = todayInZone(timezone);
    // Every run adds a client of its own, so rows left by an earlier run belong to somebody else.
    const user_id = add('profiles', { timezone, created_at: '2025-01-01T00:00:00Z' });
    const clientContractId = add('client_contracts', {
      ...{ client_id: user_id, status, start_date: addDays(today, -begun) },
      end_date: ends === null ? null : addDays(today, ends),
    });
    const owned = { user_id, client_contract_id: clientContractId };
    const plan = { ...owned, published_at: '2026-01-01T00:00:00Z', start_date: '2026-01-01' };
    const workout_plan_id = add('workout_plans', plan);
    const workouts = WEEKLY.map((days) =>
      add('workouts', { workout_plan_id, rrule: `FREQ=WEEKLY;BYDAY=${days}` }),
    );
    for (const { daysAgo, hour, planned, workout, status, finished } of sessions) {
      const day = addDays(today, -daysAgo);
      // Hours are counted from the first instant of the day, not read off a clock: where the
      // clocks change in the night, hour 12 is 11:00 or 13:00.
      const start = firstInstantOfDay(day, timezone).getTime() + hour * 3_600_000;
      const started_at = new Date(start).toISOString();
      add('workout_sessions', {
        ...{ ...owned, status, started_at, completed_at: finished ? started_at : null },
        scheduled_date: planned === null ? null : addDays(day, planned),
        workout_id: workout === null ? null : workouts[workout],
      });
    }
    for (const days of daysOff) {
      const override_date = addDays(today, -days);
      for (const feature of ['workout', 'supplement', 'nutrition'])
        add('day_overrides', { user_id, feature, mode: 'skip', override_date });
    }
    // Doses reach 40 days back but the plan only 20, so some precede its start.
    const begins = { start_date: addDays(today, -20), created_at: '2026-01-01T00:00:00Z' };
    const plan_id = add('supplement_plans', { ...owned, ...begins, status: 'active' });
    const scheduled_times = ['08:00', '20:00'];
    const plan_item_id = add('supplement_plan_items', { plan_id, user_id, scheduled_times });
    for (const { daysAgo, ...dose } of doses) {
      const scheduled_date = addDays(today, -daysAgo);
      add('supplement_completions', { user_id, plan_item_id, scheduled_date, ...dose });
    }
    for (const days of meals)
      add('nutrition_entries', { user_id, entry_date: addDays(today, -days), calories: 500 });

    const service = new AnalyticsService({
      reader: reader(),
      premises,
      catalogRevision: () => mirror.store.getAnalyticsCatalogRevision(),
      sessionCompanyId: () => companyId,
      publish: async () => {},
    });
    const figures = await service.computeClientAnalytics(user_id);
    const { workout, engagement, supplements } = figures;
    const frame = clientFrame(reader(), user_id);
    const railOf = (period: ComparisonPeriod) =>
      buildComparisonRail(frame, { clientContractId, period }, new Map());
    const rail = railOf(PERIOD);
    const groups = { period: PERIOD, granularity: 'day' } as const;
    // The feed starts where the rail's window starts, and 200 is far above the 12 sessions a
    // client can have, so one page holds them all.
    const listed = { types: ['workout_session'], from: rail.window.start, limit: 200 } as const;
    const done = buildFeedPage(frame, listed, new Map()).rows.filter(
      ({ payload }) => 'status' in payload && payload.status === 'completed',
    );

    expect(workout.summary.totalSessions30d).toBe(done.length);
    expect(rail.training.sessions.current).toBe(done.length);
    for (const { start, sessionsCompleted } of buildPeriodGroups(frame, groups, new Map()).groups)
      expect(sessionsCompleted).toBe(done.filter(({ day }) => day === start).length);
    // The service gives a fraction and the rail a whole percentage, so 0.666 is compared as 67.
    // Null, when there is no rate, must be null on both sides and not 0.
    const { workoutCompletion: kept } = engagement.components;
    expect(kept === null ? null : Math.round(100 * kept)).toBe(rail.adherence[0]?.current.pct);

    // An absent count is taken as 0 on the service's side only; a missing rail entry stays
    // undefined and fails the comparison.
    const taken = railOf({ type: 'rolling', days: 90 }).adherence[2]?.current;
    const { completed = 0, total = 0 } = supplements.adherence;
    expect([completed, total]).toEqual([taken?.numerator, taken?.denominator]);

    // What a period is compared with is what the period before shows on its own.
    const { start } = rail.window;
    // Thirty days with both ends counted: for a window starting on 15 September, 16 August to 14
    // September.
    const before = railOf({ type: 'custom', from: addDays(start, -30), to: addDays(start, -1) });
    expect(rail.adherence.map(({ previous }) => previous)).toEqual(
      before.adherence.map(({ current }) => current),
    );
  };
  await fc.assert(fc.asyncProperty(aClient, check), { numRuns: 60 });
});

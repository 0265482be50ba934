import { installDesktop } from '@main/platform/current';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { addDays } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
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

const WEEKLY = ['MO,TH', 'TU,SA'];
const PERIOD = { type: 'rolling', days: 30 } as const;

const oneOf = fc.constantFrom;
const aSession = fc.record({
  daysAgo: fc.integer({ min: 1, max: 35 }),
  hour: fc.integer({ min: 0, max: 23 }),
  /** It may be begun before or after the day for which it was planned. */
  planned: fc.option(fc.integer({ min: -2, max: 2 })),
  workout: fc.option(oneOf(0, 1)),
  status: oneOf('completed', 'completed', 'in_progress', 'cancelled'),
});
const aClient = fc.record({
  timezone: oneOf('Pacific/Auckland', 'America/Los_Angeles', 'Europe/Berlin'),
  status: oneOf('active', 'paused', 'terminated'),
  begun: fc.integer({ min: 1, max: 60 }),
  ends: fc.option(fc.integer({ min: -10, max: 10 })),
  sessions: fc.array(aSession, { maxLength: 12 }),
  daysOff: fc.array(fc.integer({ min: 0, max: 30 }), { maxLength: 3 }),
});

it('analytics, the overview and the feed count the same workouts of a client', async () => {
  installDesktop(createStandInDesktop());
  const check = async (client: typeof aClient extends fc.Arbitrary<infer T> ? T : never) => {
    const { timezone, status, begun, ends, sessions, daysOff } = client;
    const today = todayInZone(timezone);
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
    for (const { daysAgo, hour, planned, workout, status } of sessions) {
      const day = addDays(today, -daysAgo);
      const start = firstInstantOfDay(day, timezone).getTime() + hour * 3_600_000;
      add('workout_sessions', {
        ...{ ...owned, status, started_at: new Date(start).toISOString() },
        scheduled_date: planned === null ? null : addDays(day, planned),
        workout_id: workout === null ? null : workouts[workout],
      });
    }
    for (const days of daysOff) {
      const override_date = addDays(today, -days);
      add('day_overrides', { user_id, feature: 'workout', mode: 'skip', override_date });
    }

    const service = new AnalyticsService({
      reader: reader(),
      premises,
      catalogRevision: () => mirror.store.getAnalyticsCatalogRevision(),
      sessionCompanyId: () => companyId,
      publish: async () => {},
    });
    const { workout, engagement } = await service.computeClientAnalytics(user_id);
    const frame = clientFrame(reader(), user_id);
    const rail = buildComparisonRail(frame, { clientContractId, period: PERIOD }, new Map());
    const groups = { period: PERIOD, granularity: 'day' } as const;
    const listed = { types: ['workout_session'], from: rail.window.start, limit: 200 } as const;
    const done = buildFeedPage(frame, listed, new Map()).rows.filter(
      ({ payload }) => 'status' in payload && payload.status === 'completed',
    );

    expect(workout.summary.totalSessions30d).toBe(done.length);
    expect(rail.training.sessions.current).toBe(done.length);
    for (const { start, sessionsCompleted } of buildPeriodGroups(frame, groups, new Map()).groups)
      expect(sessionsCompleted).toBe(done.filter(({ day }) => day === start).length);
    const { workoutCompletion: kept } = engagement.components;
    expect(kept === null ? null : Math.round(100 * kept)).toBe(rail.adherence[0]?.current.pct);
  };
  await fc.assert(fc.asyncProperty(aClient, check), { numRuns: 60 });
});

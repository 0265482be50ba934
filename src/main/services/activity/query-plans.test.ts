/*
 * Guards the activity reads against slow query plans: both tests run real builders while
 * queryStepsOf collects the plan steps of their SQL, and then check the text of those steps. The
 * first covers six readers at once, the second pins the feed's measurement query to one index.
 */
import { expect, it } from 'vitest';
import { MetricDailyCache } from '../persistence/daily-metrics/daily-cache';
import { dailyMirrorReadSql } from '../persistence/daily-metrics/read-rewrite';
import { queryStepsOf } from '../persistence/testing/query-steps';
import { calendarFacts } from './calendar-facts';
import { buildActivityDetail } from './detail/activity-detail';
import { buildFeedPage } from './feed/feed-page';
import { buildPlannedActivities } from './planned-activities';
import { buildComparisonRail } from './rails/comparison-rail';
import { buildStatusRail } from './rails/status-rail';
import { CLIENT, CONTRACT, eachClient } from './testing/each-client';

const { frame, mirror } = eachClient();

it("reaches a client's rows through indexes only", async () => {
  const args = { clientContractId: CONTRACT };
  const steps = await queryStepsOf(mirror, () => {
    buildFeedPage(frame(), {}, new Map());
    buildStatusRail(frame());
    buildComparisonRail(frame(), args, new Map());
    buildPlannedActivities(frame(), args);
    calendarFacts(frame().reader, { clientUserId: CLIENT, from: '2026-08-01', to: '2026-08-31' });
    buildActivityDetail(frame(), { type: 'workout_session', key: CONTRACT });
  });
  // A step fails if it begins with SCAN, save for json_each, which walks a list of values and not
  // a stored table, or if the text "_deleted_at " stands anywhere in it.
  expect(steps.filter((step) => /^SCAN (?!json_each)|_deleted_at /.test(step))).toEqual([]);
});

it.each([
  ['alone', undefined],
  ['beside cached days', dailyMirrorReadSql],
])('lists measurements by the partial index on their time, %s', async (_, rewrite) => {
  // The cache is set up for both cases, so that they differ in the rewrite alone.
  new MetricDailyCache(mirror.db).ensure();
  const steps = await queryStepsOf(
    mirror,
    () => buildFeedPage(frame(), { types: ['body_metric'] }, new Map()),
    rewrite,
  );
  expect(steps.join('\n')).toContain('idx_metric_entries_je_user_id_measured_at');
});

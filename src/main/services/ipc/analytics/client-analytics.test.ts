/*
 * Runs the client analytics channels against a started main process with a company-sized demo,
 * signed in as the trainer. The tests share one app and one client, so caches, snapshots and
 * mirrored values from an earlier test are still there in a later one. They cover agreement
 * between the figures and the pillars, publishing of snapshots, goals and questionnaires, refused
 * arguments and the late arrival of sensor values.
 */
import { type RunningMain, runMain } from '@main/testing/running-main';
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { asRecord } from '@shared/core/guards';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';

let app: RunningMain;
let clientId: string;

beforeAll(async () => {
  app = await runMain(undefined, { size: 'company' });
  await app.signIn('trainer');
  clientId = app.server.account('client').userId;
});
afterAll(() => app.release());

/**
 * Fails the test at once when the request was refused, so the callers can compare the data alone.
 */
async function dataOf(channel: string, ...args: unknown[]) {
  const answer = await app.ask(channel, ...args);
  expect(answer).toMatchObject({ success: true });
  return asRecord(answer).data;
}

it('offline, gives the same consistency score in the figures and in the pillars', async () => {
  const window = await app.shown('window');
  await app.server.goOffline();
  // Asks from the window itself, because progress events go to the page that sent the request and
  // are read from it below.
  const ask = () =>
    app.desktop.requests.invokeFrom(window, 'analytics:compute-client', clientId, {
      liveRead: true,
    });
  const analytics = asRecord(await ask()).data as ClientAnalytics;
  expect(analytics).toMatchObject({
    clientName: 'Felix Seidel',
    hasWorkoutPlan: true,
    engagement: { hasData: true },
  });
  expect(analytics.workout.volume.volumeByMuscleGroup).not.toEqual([]);
  // The pillar's score is compared with the one just computed, not with a fixed number, so the two
  // paths cannot drift apart.
  expect(await dataOf('insights:client-pillars', clientId, app.server.companyId)).toMatchObject({
    riverezu: { score: analytics.engagement.score, series: { length: 84 } },
    belastung: { reason: 'ok' },
  });

  // The second one comes from the cache.
  await ask();
  const percents = window.page
    .received('analytics:progress')
    .map((progress) => asRecord(progress).percent);
  // The first request ends with 70 and 100, and the cached one adds a single 100. Had the second
  // computed anew, the last three would be 100, 70, 100.
  expect(percents.slice(-3)).toEqual([70, 100, 100]);
  // The following tests use the same server and need it reachable.
  await app.server.goOnline();
});

it('publishes one snapshot for two refreshes, and none for a live read', async () => {
  const snapshots = () =>
    app.server.database.find('client_analytics', (row) => row.user_id === clientId);
  const refresh = () => dataOf('analytics:compute-client', clientId, { skipCache: true });
  // Two refreshes at the same time, then one more after they have finished.
  await Promise.all([refresh(), refresh()]);
  await refresh();
  // The answer does not wait for the snapshot to be published, hence the polling.
  await vi.waitFor(() => expect(snapshots()).not.toEqual([]), 5_000);
  const { mainSdkService } = await import('../../sdk/main-sdk-service');
  // Sends whatever is still queued, so a surplus snapshot would show up in the count below.
  await mainSdkService.getOfflineRepo('client_analytics').flushPendingChanges();
  // An array pattern also fixes the length: exactly one row.
  expect(snapshots()).toMatchObject([
    { contract_analytics: { _desktopPortfolioContext: { version: 2 } } },
  ]);
});

it('lays goals over measurements, and rates questionnaires', async () => {
  const { companyId } = app.server;
  const bridges = await dataOf('analytics:goal-progress-bridge', clientId, companyId);
  const surveys = await dataOf('analytics:survey-metrics', clientId, companyId);
  const goals = app.server.database.find(
    'client_goals',
    (goal) => goal.user_id === clientId && !goal.deleted_at,
  );
  // Without any goals the comparison of totals would prove nothing.
  expect(goals).not.toHaveLength(0);
  expect(bridges).toMatchObject({ summary: { totalGoals: goals.length } });
  expect(surveys).toMatchObject({
    trends: [{ metricKey: 'body_weight' }],
    completionRates: [{ surveyName: 'Wochenrückblick' }],
  });
});

// The first row breaks two rules at once and pins down which one is reported.
it.each([
  ['insights:client-pillars', ['', null, 'true'], 'summaryOnly must be a boolean'],
  ['insights:client-pillars', [''], 'clientId is required'],
  ['analytics:survey-metrics', ['client'], 'clientId and companyId are required strings'],
])('%s refuses %j', async (channel, args, error) =>
  expect(await app.ask(channel, ...args)).toEqual({ success: false, error }),
);

it('counts the sensor values of a client whom nobody has looked at yet', async () => {
  const measured = async () => {
    const analytics = await dataOf('analytics:compute-client', clientId, { liveRead: true });
    return (analytics as ClientAnalytics).progress.trends.map(({ metricKey }) => metricKey);
  };
  // The first live read only starts fetching the values, so the question is repeated until a later
  // answer contains them.
  await expect.poll(measured).toContain('steps');
});

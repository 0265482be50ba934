/*
 * Checks the analytics hooks against a stubbed bridge and a query cache made for the test. The
 * usual course is to render a hook, wait for its first reply, change the session, the clock, a
 * consent or the next reply, and look at what the hook shows then. Replies that stay pending
 * separate what the cache still holds from what a new fetch would bring. Tests that fake the clock
 * register its return through `onTestFinished`, so that it also happens after a failed assertion.
 */
import type { AnalyticsProgress } from '@shared/bridge/members/analytics';
import { act, renderHook, waitFor } from '@testing-library/react';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import * as feedback from '@/lib/feedback';
import { resetConsentedReads } from '@/lib/query/consent-reset';
import { refreshReads } from '@/lib/query/refresh-reads';
import { rowReadsOf } from '@/lib/query/table-reads';
import { useAnalyticsJobsStore } from '@/stores/analytics-jobs-store';
import { useAuthStore } from '@/stores/auth-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useAnalyticsConnectivity } from './use-analytics-connectivity';
import { useAnalyticsJob } from './use-analytics-jobs';
import { useAnalyticsProgress } from './use-analytics-progress';
import { useCommunicationRollup, useEngagementRollup } from './use-portfolio-analytics';
import { usePortfolioMetrics } from './use-portfolio-metrics';
import { useStaffActivity } from './use-staff-analytics';

signedIn();

/**
 * A promise that the test settles itself, to choose when a reply arrives, if at all.
 */
function held() {
  let resolve: (value: unknown) => void = () => {};
  const promise = new Promise((settle) => {
    // The executor runs at once, so `resolve` is already the real one when `held` returns it.
    resolve = settle;
  });
  return { promise, resolve };
}

describe('following a job', () => {
  const JOB = {
    id: 'job',
    clientId: 'kim',
    companyId: ACCOUNT.companyId,
    jobType: 'trend',
    status: 'completed',
  };

  function follow(getAnalyticsJob: () => Promise<unknown>) {
    stubBridge({ getAnalyticsJob, onAnalyticsJobUpdated: () => () => {} });
    const { cache, wrapper } = withCache();
    // The spread takes a plain copy of the query's fields at each render, which the assertions can
    // compare.
    const { result } = renderHook(() => ({ ...useAnalyticsJob('job', 'kim') }), { wrapper });
    return { cache, result };
  }

  it.each([{ id: 'other' }, { companyId: 'other' }, { clientId: 'other' }])(
    'keeps what it has when the response is about %j',
    async (other) => {
      // The first reply is accepted and fills the cache. Each later one differs from the wanted
      // job in a single field, so every one of the three checks has to work alone.
      const getJob = vi
        .fn()
        .mockResolvedValueOnce(ok(JOB))
        .mockResolvedValue(ok({ ...JOB, ...other }));
      const { result } = follow(getJob);
      await waitFor(() => expect(result.current.data).toEqual(JOB));
      await act(() => result.current.refetch());
      // Two calls prove that the foreign reply did arrive and was dropped, and that the old data
      // is not there merely because nothing was fetched.
      expect(getJob).toHaveBeenCalledTimes(2);
      // A dropped reply must leave the query idle and without an error, as if the fetch had not
      // taken place.
      expect(result.current).toMatchObject({ data: JOB, error: null, fetchStatus: 'idle' });
    },
  );

  it('keeps a result that the server has forgotten, without a word', async () => {
    const toast = vi.spyOn(feedback, 'showErrorToast').mockReturnValue();
    const getJob = vi
      .fn()
      .mockResolvedValueOnce(ok(JOB))
      .mockResolvedValue({ success: false, error: 'Job not found' });
    const { result } = follow(getJob);
    await waitFor(() => expect(result.current.data).toEqual(JOB));
    await act(() => result.current.refetch());
    // A failed refetch sets the error but leaves the last good data beside it, so a screen can go
    // on showing the result.
    expect(result.current).toMatchObject({ data: JOB, isError: true });
    expect(toast).not.toHaveBeenCalled();
  });

  it.each([
    ['kim', undefined],
    ['somebody else', JOB],
  ])('after a change of consent by %s it shows %j', async (user_id, shown) => {
    // The second fetch never settles. What is shown after the reset is therefore the work of the
    // reset alone: nothing for kim, whose job it is, and the same job for somebody else.
    const getJob = vi
      .fn()
      .mockResolvedValueOnce(ok(JOB))
      .mockReturnValue(new Promise(() => {}));
    const { cache, result } = follow(getJob);
    await waitFor(() => expect(result.current.data).toEqual(JOB));
    useAnalyticsJobsStore.getState().setJobs([JOB]);
    const updates = [{ id: 'consent', user_id }];
    await act(async () => resetConsentedReads(cache, { inserts: [], updates, deletes: [] }));
    expect(result.current.data).toEqual(shown);
    // The store of jobs is emptied in both cases, even when the consent belongs to a client
    // without a job in it.
    expect(useAnalyticsJobsStore.getState().jobs).toEqual([]);
  });
});

it("a late portfolio of the previous role never replaces the new role's", async () => {
  const late = held();
  // The first call, made as a trainer, hangs until the test releases it; the call after the change
  // of role gets 'new' at once.
  const compute = vi.fn().mockReturnValueOnce(late.promise).mockResolvedValue(ok('new'));
  stubBridge({ computePortfolioMetrics: compute, getKnownPortfolio: async () => ok(null) });
  const { cache, wrapper } = withCache();
  const { result } = renderHook(() => usePortfolioMetrics('trainer', 'company'), { wrapper });
  await waitFor(() =>
    expect(compute).toHaveBeenCalledWith('trainer', 'company', { liveRead: true }),
  );
  // Only the role changes. User and company stay the same, so a guard that compared just these two
  // would let the old reply through.
  act(() => useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'manager' }));
  await waitFor(() => expect(result.current.data).toBe('new'));
  await act(async () => late.resolve(ok('old')));
  // Searches the entire cache and not just the hook's own entry, so an 'old' stored under the key
  // of the previous role would fail the test too. Entries without data are left out.
  expect(cache.getQueriesData({}).flatMap(([, data]) => data ?? [])).toEqual(['new']);
});

it('shows the last known portfolio until the current one is there', async () => {
  const current = held();
  const known = { lastUpdated: '2026-10-13T18:00:00Z' };
  stubBridge({
    computePortfolioMetrics: () => current.promise,
    getKnownPortfolio: async () => ok(known),
  });
  const { wrapper } = withCache();
  const { result } = renderHook(() => usePortfolioMetrics('trainer', 'company'), { wrapper });
  // The computation is still pending here, so the data can only be the known portfolio, and
  // `isFetching` tells the screen that it is provisional.
  await waitFor(() => expect(result.current).toMatchObject({ data: known, isFetching: true }));
  await act(async () => current.resolve(ok('current')));
  await waitFor(() => expect(result.current).toMatchObject({ data: 'current', isFetching: false }));
});

it('gives a page no portfolio that another one has fetched, until it wants its own', async () => {
  const compute = vi.fn().mockResolvedValueOnce(ok('old')).mockResolvedValue(ok('current'));
  stubBridge({ computePortfolioMetrics: compute, getKnownPortfolio: async () => ok(null) });
  const { cache, wrapper } = withCache();
  const { result, unmount } = renderHook(() => usePortfolioMetrics('trainer', 'company'), {
    wrapper,
  });
  await waitFor(() => expect(result.current.data).toBe('old'));
  unmount();
  // Marks the cached 'old' as stale. The hook is unmounted, so nothing fetches it again at this
  // point.
  await cache.invalidateQueries();
  const other = renderHook(
    (enabled: boolean) => usePortfolioMetrics('trainer', 'company', {}, { enabled }),
    { wrapper, initialProps: false },
  );
  // The entry is still under the same key, but a disabled hook must not show it.
  expect(other.result.current.data).toBeUndefined();
  // Once enabled, the hook has to fetch for itself: the second reply is 'current', and 'old' is
  // gone.
  other.rerender(true);
  await waitFor(() => expect(other.result.current.data).toBe('current'));
});

it('progress follows one client, and an old clear never drops a newer event', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const subscribe = vi.fn((_listener: (progress: AnalyticsProgress) => void) => () => {});
  stubBridge({ onAnalyticsProgress: subscribe });
  const { result } = renderHook(() => useAnalyticsProgress({ kind: 'client', clientId: 'kim' }));
  // Sends an event to the newest listener, lets `ms` milliseconds pass and returns the percentage
  // that is then shown. The calls build on each other, so their order matters.
  const percentAfter = (ms: number, event: Partial<AnalyticsProgress>) => {
    act(() => subscribe.mock.lastCall?.[0]({ clientId: 'kim', stage: '', percent: 0, ...event }));
    act(() => void vi.advanceTimersByTime(ms));
    return result.current.progress?.percent;
  };
  // 100 percent is a last step, which is cleared after 800 ms; at 799 ms it is still there.
  expect(percentAfter(799, { percent: 100 })).toBe(100);
  // The new event has to cancel the clear that is due 1 ms later, or the 10 would vanish within
  // these 5000 ms.
  expect(percentAfter(5000, { percent: 10 })).toBe(10);
  expect(percentAfter(0, { percent: 20, clientId: 'other' })).toBe(10);
  // An event with both a client and a trainer matches neither kind of scope, so the 10 stays, as
  // it does after the event of another client.
  expect(percentAfter(0, { percent: 20, trainerId: 'trainer', companyId: 'company' })).toBe(10);
  // The stage alone ends a computation, whatever the percentage: 30 with 'Failed' is gone after
  // exactly 800 ms.
  expect(percentAfter(800, { percent: 30, stage: 'Failed' })).toBeUndefined();
});

it('moves the range of a rollup along with the days that its screen stays open', async () => {
  // Only `Date` is faked. `waitFor` polls with timers, which must go on running.
  vi.useFakeTimers({ now: Date.UTC(2031, 0, 10), toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const portfolioRollup = vi.fn(async (_request: { readonly since: string }) =>
    ok({ kind: 'communication' }),
  );
  stubBridge({ portfolioRollup });
  const { wrapper } = withCache();
  const { result } = renderHook(() => useCommunicationRollup({ rangeDays: 7 }), { wrapper });
  await waitFor(() => expect(result.current.isSuccess).toBe(true));
  vi.setSystemTime(Date.UTC(2031, 0, 11));
  await act(() => result.current.refetch());
  // Seven days before 10 January is the 3rd, and before the 11th it is the 4th. The same mounted
  // hook must work out the start anew for each fetch, not once per render.
  expect(portfolioRollup.mock.calls.map(([{ since }]) => since.slice(0, 10))).toEqual([
    '2031-01-03',
    '2031-01-04',
  ]);
});

it('the engagement overview follows new sessions, and goes with a withdrawn consent', async () => {
  const overview = (score: number) => ok({ totalClients: 1, scores: [score], lowest: [] });
  const getEngagementOverview = vi.fn(async (): Promise<unknown> => overview(50));
  stubBridge({ getEngagementOverview });
  const { cache, wrapper } = withCache();
  const { result } = renderHook(() => useEngagementRollup(), { wrapper });
  await waitFor(() => expect(result.current.data?.scores).toEqual([50]));
  getEngagementOverview.mockResolvedValue(overview(70));
  // Refreshes the reads that depend on rows of this table, which must include the overview
  // although its own key was not named.
  await act(() => refreshReads(cache, rowReadsOf('workout_sessions')));
  await waitFor(() => expect(result.current.data?.scores).toEqual([70]));

  // With a reply that never comes, `undefined` can only mean that the reset dropped the scores,
  // not that a newer overview replaced them.
  getEngagementOverview.mockReturnValue(held().promise);
  const updates = [{ id: 'consent', user_id: 'kim' }];
  act(() => resetConsentedReads(cache, { inserts: [], updates, deletes: [] }));
  await waitFor(() => expect(result.current.data).toBeUndefined());
});

it('probes an unreachable server again when the next screen opens', async () => {
  // A failure without a `status` counts as no response, so the first probe yields false; the empty
  // list of the second yields true.
  const listPresets = vi
    .fn()
    .mockResolvedValueOnce({ success: false, error: 'fetch failed' })
    .mockResolvedValue(ok([]));
  stubBridge({ listAnalyticsPresets: listPresets });
  const { cache, wrapper } = withCache();
  // With this default, cached data would never go stale. The hook's own `staleTime`, 0 after a
  // failed probe, has to win, or the second screen would reuse the false.
  cache.setDefaultOptions({ queries: { staleTime: Infinity } });
  const offline = renderHook(() => useAnalyticsConnectivity().data, { wrapper });
  await waitFor(() => expect(offline.result.current).toBe(false));
  offline.unmount();
  const online = renderHook(() => useAnalyticsConnectivity().data, { wrapper });
  await waitFor(() => expect(online.result.current).toBe(true));
});

it('goes on counting screen time while its report stays open', async () => {
  // Fakes the date alone, so that the timers behind `waitFor` keep running.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-04-01T09:00Z') });
  onTestFinished(() => void vi.useRealTimers());
  const queryStaffActivity = vi.fn(async () => ok({ rows: [] }));
  stubBridge({ queryStaffActivity });
  const { wrapper } = withCache();
  const from = '2026-03-25T00:00:00.000Z';
  const { result } = renderHook(() => ({ ...useStaffActivity({ from }) }), { wrapper });
  await waitFor(() => expect(result.current.isSuccess).toBe(true));
  vi.setSystemTime(new Date('2026-04-01T17:00Z'));
  await act(() => result.current.refetch());
  // The start stays as given while the end moves from 09:00 to 17:00, the time of the refetch. An
  // end fixed at the first render would miss eight hours.
  expect(queryStaffActivity).toHaveBeenLastCalledWith({ from, to: '2026-04-01T17:00:00.000Z' });
});

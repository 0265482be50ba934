/*
 * Runs the goal screens and their hooks against a stubbed bridge and a real query cache. Each test
 * queues the answers of the bridge in the order of the expected reads, then checks what stays on
 * screen and which reads were made. The cases centre on failed reads, changed filters and time
 * that passes while a page is open.
 */
import { ANALYTICS_READ_SUPERSEDED } from '@shared/analytics/analytics-read';
import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react';
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import { useGoalsByManager } from '@/features/analytics/hooks/use-goal-rollups';
import { useRefreshPortfolioMetrics } from '@/features/analytics/hooks/use-portfolio-metrics';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { GoalsRollupSection } from '../components/goals/goals-rollup-section';
import { useGoalFiltersStore } from '../hooks/use-goal-filters';
import { useGoalTimeline } from '../hooks/use-goal-timeline';
import { GoalsTimelinePage } from './goals-timeline-page';

signedIn();
beforeAll(() => showLanguage('en'));

const REFUSED = { success: false, error: 'Forbidden', status: 403 };
/**
 * Empty objects will do, since only the number of events is checked.
 */
const eventsOf = (count: number) => ok({ events: Array.from({ length: count }, () => ({})) });

it('distinguishes a failed rollup from an empty one, and filters by the stored category', async () => {
  // The first read fails and every later one finds nothing, so the alert and the empty state
  // appear one after the other.
  const listGoalsByClient = vi.fn().mockResolvedValueOnce(REFUSED).mockResolvedValue(ok([]));
  // Both rows below have the same canonical category and differ only in the stored one. '(Weight)'
  // marks the older spelling.
  const legacy = { category: 'Weight', category_canonical: 'progress', total_goals: 3 };
  stubBridge({
    listGoalsByClient,
    listGoalsByManager: async () => ok({ rows: [] }),
    listGoalCategories: async () => ok({ rows: [{ ...legacy, category: 'progress' }, legacy] }),
  });
  render(<GoalsRollupSection />, withCache());
  await screen.findByRole('alert');
  expect(screen.queryByText('No goals in this view')).toBeNull();

  fireEvent.click(await screen.findByText('(Weight)'));
  await screen.findByText('No goals in this view');
  // The range is set through the store, as no control for it is needed here.
  act(() => useGoalFiltersStore.getState().setRange({ from: '2026-03-04' }));
  // Compares the complete list of calls: a read too many fails, and so does one that asks for
  // 'progress' instead of the stored 'Weight'. Choosing a start date drops `all_time` but keeps
  // the category.
  await waitFor(() =>
    expect(listGoalsByClient.mock.calls.map(([filters]) => filters)).toEqual([
      { all_time: true },
      { all_time: true, category: 'Weight' },
      { from: '2026-03-04', category: 'Weight' },
    ]),
  );
});

it('counts the goals of clients without a manager, keeps them when a refresh fails, and repeats all of it', async () => {
  // The manager list is empty, so the 7 on screen can come only from this client's row. The row
  // crosses the bridge as a plain array.
  const listGoalsByClient = vi
    .fn()
    .mockResolvedValueOnce(ok([['kim', 'Kim', 7, 2, 5, 1, 5 / 7, 0]]))
    .mockResolvedValue(REFUSED);
  const listGoalsByManager = vi
    .fn()
    .mockResolvedValueOnce(ok({ rows: [] }))
    .mockResolvedValue(REFUSED);
  stubBridge({
    listGoalsByClient,
    listGoalsByManager,
    listGoalCategories: async () => ok({ rows: [] }),
  });
  const { cache, wrapper } = withCache();
  render(<GoalsRollupSection />, { wrapper });
  await screen.findByText('7');
  // Makes both reads stale at once, and this time both are refused.
  act(() => void cache.invalidateQueries());
  await screen.findByRole('alert');
  // getByText throws if there is no match, so this is the check that the figure outlives the
  // failure.
  screen.getByText('7');
  // The failed reads must have settled before the retry, or the click could fall into a read that
  // is still running.
  await waitFor(() => expect(cache.isFetching()).toBe(0));
  fireEvent.click(screen.getByText('Try again'));
  // The first load, the invalidation and the retry make three, for both reads.
  for (const read of [listGoalsByClient, listGoalsByManager]) expect(read).toHaveBeenCalledTimes(3);
});

it('keeps the timeline when older events fail to load, but not under another scope', async () => {
  // The last answer never arrives, which holds the new scope in its loading state for the final
  // check.
  const listGoalCompletionEvents = vi
    .fn()
    .mockResolvedValueOnce(eventsOf(50))
    .mockResolvedValueOnce(REFUSED)
    .mockResolvedValueOnce(eventsOf(73))
    .mockReturnValue(new Promise(() => {}));
  stubBridge({ listGoalCompletionEvents });
  const { wrapper } = withCache();
  const { result, rerender } = renderHook(useGoalTimeline, { wrapper, initialProps: {} });
  // Fifty events fill the first request, so there may be older ones.
  await waitFor(() => expect(result.current.hasOlder).toBe(true));
  act(() => result.current.loadOlder());
  await waitFor(() => expect(result.current.error).not.toBeNull());
  expect(result.current.events).toHaveLength(50);

  act(() => result.current.loadOlder());
  await waitFor(() => expect(result.current.events).toHaveLength(73));
  expect(result.current.hasOlder).toBe(false);
  // The third argument is the limit. Loading older events asks for a longer list from the start,
  // and a retry after the failure repeats 100 instead of going on to 150. With 73 of 100 returned,
  // nothing older is left.
  expect(listGoalCompletionEvents.mock.calls.map((args) => args[2])).toEqual([50, 100, 100]);
  // Events kept from the previous scope would be shown as another trainer's.
  rerender({ trainerId: 'another' });
  expect(result.current.events).toBeUndefined();
});

it('refetches the goals after a refresh that a change has overtaken', async () => {
  const listGoalsByManager = vi.fn(async () => ok({ rows: [] }));
  // The refresh itself is refused with this code, yet the goals may have changed and have to be
  // read again.
  const overtaken = {
    success: false,
    code: ANALYTICS_READ_SUPERSEDED,
    details: { reason: 'inputs' },
  };
  stubBridge({ listGoalsByManager, computePortfolioMetrics: async () => overtaken });
  const { result } = renderHook(
    () => ({ hasGoals: useGoalsByManager().isSuccess, refresh: useRefreshPortfolioMetrics() }),
    withCache(),
  );
  // The first read must be complete, so that the second call can be put down to the refresh.
  await waitFor(() => expect(result.current.hasGoals).toBe(true));
  act(() => result.current.refresh.mutate({ ...ACCOUNT, trainerId: ACCOUNT.userId }));
  await waitFor(() => expect(listGoalsByManager).toHaveBeenCalledTimes(2));
});

it('moves a goal of today to yesterday while the timeline stays open', async () => {
  // Registered before the clock is replaced, so that a failing test restores it too.
  onTestFinished(() => void vi.useRealTimers());
  // Only Date is faked. Timers stay real, because the waiting queries depend on them. Months count
  // from 0, so this is noon on 4 March.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 2, 4, 12) });
  const event = {
    event_id: 'e',
    client_id: 'c',
    goal_title: 'Squat',
    completed_at: new Date().toISOString(),
  };
  stubBridge({
    listGoalCompletionEvents: async () => ok({ events: [event] }),
    listGoalCategories: async () => ok({ rows: [] }),
  });
  render(<GoalsTimelinePage params={{}} />, withCache());
  await screen.findByRole('region', { name: 'Today' });
  vi.setSystemTime(new Date(2026, 2, 5, 12));
  // Moving the clock renders nothing by itself. The focus event is what makes the page look at the
  // date again.
  act(() => void dispatchEvent(new Event('focus')));
  screen.getByRole('region', { name: 'Yesterday' });
});

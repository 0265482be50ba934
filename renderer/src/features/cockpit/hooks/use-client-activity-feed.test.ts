/*
 * Checks how the activity feed hook waits, pages and refreshes while the bridge is stubbed. The
 * first test looks at the calls that reach the bridge, and the second holds back the later pages
 * of a refresh to see what is shown in the meantime.
 */
import type { ActivityListArgs } from '@shared/activity/activity-feed';
import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import type { FeedScope } from '../lib/timeframe-window';
import { useClientActivityFeed } from './use-client-activity-feed';

it('waits for its window, reads each page once, and starts again when the window moves', async () => {
  // Makes a feed of exactly two pages with one row each: the call without a cursor points to
  // 'second', and the call with it ends the feed.
  const list = vi.fn(async ({ cursor }: ActivityListArgs) => ({
    success: true,
    data: { rows: [{ event_id: cursor ?? 'first' }], nextCursor: cursor ? null : 'second' },
  }));
  stubBridge({ clientActivityList: list });
  const { result, rerender } = renderHook(
    (scope: FeedScope | null) => useClientActivityFeed('c', 'k', [], scope),
    {
      wrapper: withCache().wrapper,
      initialProps: null as FeedScope | null,
    },
  );
  expect(list).not.toHaveBeenCalled();

  rerender({ from: '2026-08-01', to: '2026-08-07', key: '7d' });
  await waitFor(() => expect(result.current.hasNextPage).toBe(true));
  // Both calls happen before a new render, so both see `hasNextPage` as true. The list of calls at
  // the end must still contain 'second' only once.
  act(() => {
    result.current.fetchNextPage();
    result.current.fetchNextPage();
  });
  await waitFor(() => expect(result.current.rows).toHaveLength(2));

  // The key stays '7d' while both days move on by one, so the days themselves have to start the
  // feed again at its first page.
  rerender({ from: '2026-08-02', to: '2026-08-08', key: '7d' });
  await waitFor(() => expect(result.current.rows).toHaveLength(1));
  expect(list.mock.calls.map(([{ to, cursor }]) => [to, cursor])).toEqual([
    ['2026-08-07', undefined],
    ['2026-08-07', 'second'],
    ['2026-08-08', undefined],
  ]);
});

it('shows a fresh first page while the others are read again, and keeps unchanged rows', async () => {
  let days = ['04', '03', '02', '01'];
  let laterPages = Promise.resolve();
  stubBridge({
    async clientActivityList({ cursor }: ActivityListArgs) {
      if (cursor) await laterPages;
      // Serves the days newest first in pages of two, with the last day of a page as cursor. The
      // four days give 04 and 03 with cursor 03, then 02 and 01 with null.
      const left = days.filter((day) => !cursor || day < cursor);
      const rows = left.slice(0, 2).map((day) => ({ event_id: day, sort_ts: day }));
      return { success: true, data: { rows, nextCursor: left.length > 2 ? left[1] : null } };
    },
  });
  const { result } = renderHook(() => useClientActivityFeed('c', 'k'), withCache());
  const shown = () => result.current.rows.map(({ event_id }) => event_id);
  await waitFor(() => expect(result.current.hasNextPage).toBe(true));
  act(() => result.current.fetchNextPage());
  await waitFor(() => expect(shown()).toEqual(days));
  // Day 03, kept to compare the object itself after the refresh.
  const [, unchanged] = result.current.rows;

  let release = () => {};
  laterPages = new Promise((resolve) => {
    release = resolve;
  });
  // Adds 06 and 05 and removes 04 and 02. While the second page is held back, the new first page
  // stands above all four old rows, the removed ones included. They disappear once the second page
  // has arrived.
  days = ['06', '05', '03', '01'];
  act(() => void result.current.refetch());
  await waitFor(() => expect(shown()).toEqual(['06', '05', '04', '03', '02', '01']));
  release();
  await waitFor(() => expect(shown()).toEqual(days));
  // Day 03 has moved from index 1 to index 2 but must still be the same object, not an equal copy.
  expect(result.current.rows[2]).toBe(unchanged);
});

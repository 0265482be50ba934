import type { ActivityListArgs } from '@shared/activity/activity-feed';
import { act, renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { type FeedScope, useClientActivityFeed } from './use-client-activity-feed';

it('waits for its window, reads each page once, and starts again when the window moves', async () => {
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
  act(() => {
    result.current.fetchNextPage();
    result.current.fetchNextPage();
  });
  await waitFor(() => expect(result.current.rows).toHaveLength(2));

  rerender({ from: '2026-08-02', to: '2026-08-08', key: '7d' });
  await waitFor(() => expect(result.current.rows).toHaveLength(1));
  expect(list.mock.calls.map(([{ to, cursor }]) => [to, cursor])).toEqual([
    ['2026-08-07', undefined],
    ['2026-08-07', 'second'],
    ['2026-08-08', undefined],
  ]);
});

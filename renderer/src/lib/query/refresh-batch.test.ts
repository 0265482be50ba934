/*
 * Checks that a write held by `holdingRefreshes` delays the invalidation, but that one lasting 60
 * s does not delay it beyond 5200 ms.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { withCache } from '@/test/with-cache';
import { holdingRefreshes, RefreshBatch } from './refresh-batch';

afterEach(() => vi.useRealTimers());

it.each([
  ['has ended', 1000, 1200],
  ['hangs', 60_000, 5200],
])('refreshes only once a held write %s', async (_, writeMs, refreshedByMs) => {
  vi.useFakeTimers();
  const { cache } = withCache();
  cache.setQueryData(['plans'], []);
  const isOutdated = () => cache.getQueryState(['plans'])?.isInvalidated;
  void holdingRefreshes(new Promise((resolve) => setTimeout(resolve, writeMs)));
  new RefreshBatch(cache).add([['plans']]);
  // The batch's own window of 100 ms is long over, so only the write still holds the refresh back.
  await vi.advanceTimersByTimeAsync(900);
  expect(isOutdated()).toBe(false);
  await vi.advanceTimersByTimeAsync(refreshedByMs - 900);
  expect(isOutdated()).toBe(true);
});

/*
 * Checks that the hook reports failure for a picture it cannot fetch, then loads it by itself
 * after the connection goes and comes back, using fake timers and a stubbed bridge.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { clearMediaCache } from '@/lib/media/media-fetch';
import { useSyncStore } from '@/stores/sync-store';
import { stubBridge } from '@/test/page-bridge';
import { useChatMediaSource } from './use-chat-media-source';

const fetchMedia = vi.fn();
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

beforeEach(() => {
  vi.useFakeTimers();
  fetchMedia.mockResolvedValue({ success: false, error: 'fetch failed' });
  stubBridge({ fetchMedia });
  // Both cases ask for the same `photo`, so nothing cached by one may answer the other.
  clearMediaCache();
});
afterEach(() => {
  useSyncStore.getState().setOnline(true);
  vi.useRealTimers();
});

it.each([
  ['opened offline', false],
  ['given up before the connection was known to be lost', true],
])('loads a picture once there is a connection: %s', async (_, isOnline) => {
  useSyncStore.getState().setOnline(isOnline);
  const { result } = renderHook(() => useChatMediaSource('photo'));
  // In steps, since what follows an attempt is rendered only after each.
  for (let step = 0; step < 8; step += 1) await pass(15_000);
  expect(result.current.failed).toBe(true);

  // Starting online, this change is what resets the used-up retries; starting offline, it changes
  // nothing.
  act(() => useSyncStore.getState().setOnline(false));
  fetchMedia.mockResolvedValue({ success: true, data: 'media-cache://photo' });
  act(() => useSyncStore.getState().setOnline(true));
  // Longer than the first retry delay of 2000 ms.
  await pass(3000);
  expect(result.current).toMatchObject({ failed: false, cachedUrl: 'media-cache://photo' });
});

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
  clearMediaCache();
});
afterEach(() => {
  useSyncStore.getState().setOnline(true);
  vi.useRealTimers();
});

it('says offline that a picture is unavailable, and loads it once there is a connection', async () => {
  useSyncStore.getState().setOnline(false);
  const { result } = renderHook(() => useChatMediaSource('photo'));
  await pass(15_000);
  expect(result.current.failed).toBe(true);

  fetchMedia.mockResolvedValue({ success: true, data: 'media-cache://photo' });
  act(() => useSyncStore.getState().setOnline(true));
  await pass(3000);
  expect(result.current).toMatchObject({ failed: false, cachedUrl: 'media-cache://photo' });
});

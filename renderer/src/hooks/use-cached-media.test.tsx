/*
 * Tests `useCachedMedia`, and the poster hook beside it, against a bridge whose `fetchMedia` is a
 * mock. Setup replaces the clock, the answers, the bridge and the media cache before each test, so
 * an address found by one can't satisfy the next. Tests queue answers, render, and move the clock
 * with `pass`; the number of calls then tells a cache hit from a download.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { clearMediaCache, fetchCachedMedia } from '@/lib/media/media-fetch';
import { useSyncStore } from '@/stores/sync-store';
import { stubBridge } from '@/test/page-bridge';
import { useCachedMedia } from './use-cached-media';
import { useVideoPresentation } from './use-video-poster';

const READY = { success: true, data: 'media-cache://ab' };
const fetchMedia = vi.fn();
/**
 * Even 0 ms is useful: the async variant lets settled promises run their callbacks, and `act`
 * applies the state they set.
 */
const pass = (ms = 0) => act(() => vi.advanceTimersByTimeAsync(ms));

beforeEach(() => {
  vi.useFakeTimers();
  fetchMedia.mockReset().mockResolvedValue(READY);
  stubBridge({ fetchMedia });
  clearMediaCache();
});
afterEach(() => vi.useRealTimers());

it('fetches a picture once for each category, and a video every time', async () => {
  // Both plain requests share one download and the 'chat' one needs its own, which makes two. The
  // render after them finds the address without any wait. Two playback mounts then add a call
  // each, for four in all.
  await Promise.all([fetchCachedMedia('a'), fetchCachedMedia('a'), fetchCachedMedia('a', 'chat')]);
  expect(renderHook(() => useCachedMedia('a')).result.current.cachedUrl).toBe(READY.data);
  expect(fetchMedia).toHaveBeenCalledTimes(2);
  for (const _ of [1, 2]) {
    renderHook(() => useCachedMedia('a', { playback: true }));
    await pass();
  }
  expect(fetchMedia).toHaveBeenCalledTimes(4);
});

it.each([
  [undefined, 4],
  [401, 4],
  [503, 4],
  [404, 1],
])('shows the failure with status %s after %i attempts', async (status, attempts) => {
  fetchMedia.mockResolvedValue({ success: false, status });
  const { result } = renderHook(() => useCachedMedia('a'));
  await pass(2000);
  // After two seconds the repeated failures are still between attempts and count as loading, while
  // the 404 has already been given up.
  expect(result.current.isLoading).toBe(attempts > 1);
  await pass(60_000);
  expect(result.current).toMatchObject({ isLoading: false, error: 'Failed to fetch media' });
  expect(fetchMedia).toHaveBeenCalledTimes(attempts);
});

/**
 * `setTimeout` passes its third argument on to `give`, so the promise resolves with `answer` after
 * 30 seconds of fake time. Later calls get the default answer.
 */
const after30Seconds = (answer: object) =>
  fetchMedia.mockReturnValueOnce(new Promise((give) => setTimeout(give, 30_000, answer)));

it('does not ask a server at once that hangs, but later', async () => {
  after30Seconds({ success: false });
  fetchMedia.mockResolvedValue(READY);
  const { result } = renderHook(() => useCachedMedia('a'));
  // The answer without a status comes at 30 s, and a second later no new attempt has hidden the
  // failure. One within the next minute succeeds.
  await pass(31_000);
  expect(result.current).toMatchObject({ isLoading: false, error: 'Failed to fetch media' });
  await pass(60_000);
  expect(result.current).toMatchObject({ cachedUrl: READY.data, error: null });
});

it('repeats a refusal that came late, behind other downloads', async () => {
  after30Seconds({ success: false, status: 503 });
  fetchMedia.mockResolvedValue(READY);
  const { result } = renderHook(() => useCachedMedia('a'));
  // Here the late answer has a status, so the server did respond, and the repeat follows within
  // two seconds.
  await pass(32_000);
  expect(result.current).toMatchObject({ cachedUrl: READY.data, error: null });
});

it('shows a failure at once while the server is out of reach, and loads once it is back', async () => {
  fetchMedia.mockResolvedValue({ success: false });
  // Set before the render, so that the first attempt already meets an unreachable server. Setup
  // doesn't reset this store; the test itself puts it back online.
  useSyncStore.getState().setOnline(false);
  const { result } = renderHook(() => useCachedMedia('a'));
  await pass();
  expect(result.current).toMatchObject({ isLoading: false, error: 'Failed to fetch media' });
  fetchMedia.mockResolvedValue(READY);
  act(() => useSyncStore.getState().setOnline(true));
  // No time passes here, so it is the return of the connection that starts the new attempt, not a
  // timer.
  await pass();
  expect(result.current).toMatchObject({ cachedUrl: READY.data, error: null });
});

it('polls a video that is being processed', async () => {
  fetchMedia.mockResolvedValueOnce({ success: false, status: 425, code: 'MEDIA_PROCESSING' });
  const { result } = renderHook(() => useCachedMedia('a', { playback: true }));
  await pass();
  expect(result.current).toMatchObject({ isPending: true, isLoading: false, error: null });
  await pass(3000);
  expect(result.current).toMatchObject({ isPending: false, cachedUrl: READY.data });
});

it('takes back only what may no longer be shown, and says why', async () => {
  const { send } = stubBridge({ fetchMedia });
  const clips = ['a', 'b'].map((id) => {
    fetchMedia.mockResolvedValueOnce({ success: true, data: `media-cache://${id}` });
    return renderHook(() => useCachedMedia(id, { playback: true })).result;
  });
  await pass();
  // The refusal is now the answer to every call, so 'b' would lose its address too if it were
  // asked again.
  fetchMedia.mockResolvedValue({ success: false, status: 403, error: 'Health media withdrawn' });
  await act(async () => send('onMediaWithdrawn', ['media-cache://a']));
  expect(clips.map(({ current }) => [current.cachedUrl, current.error])).toEqual([
    [null, 'Health media withdrawn'],
    ['media-cache://b', null],
  ]);
});

it('forces a refresh for the retried clip only, and drops its late result', async () => {
  const { result, rerender } = renderHook((id) => useCachedMedia(id, { playback: true }), {
    initialProps: 'a',
  });
  await pass();
  const late = { success: true, data: 'media-cache://late' };
  // Due after 500 ms, when the hook has already moved on to 'b'. The 1000 ms below pass that
  // moment, so a result that wasn't dropped would show.
  fetchMedia.mockReturnValueOnce(new Promise((resolve) => setTimeout(resolve, 500, late)));
  act(() => result.current.retry());
  rerender('b');
  await pass(1000);
  expect(fetchMedia.mock.calls.map(([id, , , refresh]) => [id, refresh])).toEqual([
    ['a', false],
    ['a', true],
    ['b', false],
  ]);
  // The retry count survives the change of clip, so the address of 'b' ends in `?retry=1` and
  // merely contains the answer.
  expect(result.current.cachedUrl).toContain(READY.data);
});

// A picture is downloaded once more after its first load error, so it takes two loads to give up.
// A video gives up after one.
it.each([
  ['picture', false, 2],
  ['video', true, 1],
])('gives up on a %s that its element cannot load, until a retry', async (_, playback, loads) => {
  const { result } = renderHook(() => useCachedMedia('a', { playback }));
  for (let load = 0; load < loads; load += 1) {
    await pass();
    expect(result.current.cachedUrl).toBe(READY.data);
    act(() => result.current.onError());
  }
  // A minute without another call shows that a broken medium is not resolved again by itself.
  await pass(60_000);
  expect(result.current).toMatchObject({ cachedUrl: null, error: expect.any(String) });
  expect(fetchMedia).toHaveBeenCalledTimes(loads);
  act(() => result.current.retry());
  await pass();
  expect(result.current.cachedUrl).toContain(READY.data);
  expect(fetchMedia).toHaveBeenLastCalledWith('a', 'default', playback, true);
});

it('fetches an evicted poster again, and shows the first frame for a broken one', async () => {
  // Spying on the setter gives access to the probing element: `mock.contexts` holds the `this` of
  // each call, and the latest one is sent the error event.
  const probed = vi.spyOn(HTMLImageElement.prototype, 'src', 'set');
  const failProbe = async () => {
    await pass();
    act(() => void (probed.mock.contexts.at(-1) as Element).dispatchEvent(new Event('error')));
    await pass();
  };
  const { result } = renderHook(() => useVideoPresentation('clip', 'a', { explicitPoster: 'p' }));
  await failProbe();
  expect([result.current.posterUrl, fetchMedia.mock.calls.length]).toEqual([READY.data, 2]);
  // A second failure must not start a third download: the count stays at two and the poster is
  // dropped.
  await failProbe();
  expect([result.current.posterUrl, fetchMedia.mock.calls.length]).toEqual([undefined, 2]);
  probed.mockRestore();
});

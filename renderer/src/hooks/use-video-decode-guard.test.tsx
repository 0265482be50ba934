/*
 * Plays a clip that never paints against a stubbed `fetch`, whose bodies hold a codec's name in
 * the first read, the second or neither. The cases check how many reads are made and what is
 * reported.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useVideoDecodeGuard } from './use-video-decode-guard';

const index = (type: string) => `stsd${'\0'.repeat(12)}${type}`;
const FILLER = ' '.repeat(262_144);
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

// Only intervals are faked: the polls advance by hand, while the reads finish in real time and
// need `waitFor`.
beforeEach(() => vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] }));
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function blankPlayer(head: string, tail: string) {
  // The running call is already counted, so the first one sees a length of 1 and gets the head.
  const fetch = vi.fn(async () => new Response(fetch.mock.calls.length === 1 ? head : tail));
  vi.stubGlobal('fetch', fetch);
  // Claims support for `avc1` alone, which is why H.264 is reported as unconfirmed and HEVC as
  // confirmed.
  const video = Object.defineProperties(document.createElement('video'), {
    readyState: { value: 4 },
    canPlayType: { value: (type: string) => (type.includes('avc1') ? 'probably' : '') },
  });
  const { result } = renderHook(() => useVideoDecodeGuard('media-cache://ab'));
  result.current.attach(video);
  return { fetch, video, result };
}

it.each([
  ['in the head', index('mp4a') + index('avc1'), '', 1, 'H.264', false],
  ['in the tail', FILLER, index('hvc1'), 2, 'HEVC (H.265)', true],
  ['nowhere in a short file', 'short', index('hvc1'), 1, null, false],
  ['beyond the slice of an ignored range', FILLER + index('hvc1'), '', 2, null, false],
])(
  'reports a blank clip whose codec is %s',
  async (_, head, tail, reads, codecLabel, confirmed) => {
    const { fetch, result } = blankPlayer(head, tail);
    // Polls come every 300 ms, and the fourth is the first to satisfy (4 - 1) * 300 >= 900.
    await pass(1200);
    await vi.waitFor(async () => {
      await pass(0);
      expect(result.current.report).toEqual({ codecLabel, confirmed });
    });
    expect(fetch).toHaveBeenCalledTimes(reads);
  },
);

it('says nothing of a clip that paints late', async () => {
  const { fetch, video } = blankPlayer('', '');
  // Three polls amount to only 600 ms of suspicion, so nothing has been fetched yet.
  await pass(900);
  Object.defineProperty(video, 'videoWidth', { value: 640 });
  await pass(5000);
  expect(fetch).not.toHaveBeenCalled();
});

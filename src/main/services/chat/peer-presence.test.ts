/*
 * Runs `PeerPresence` on fake timers through a failed check, a return during a check and an
 * emptied list, recording what it sends in `left`.
 */
import { captureLog } from '@main/testing/captured-log';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PeerPresence } from './peer-presence';

captureLog();
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('notices who left without a farewell, and nobody else', async () => {
  const left: unknown[] = [];
  const read = vi.fn(async (userIds: readonly string[]) => userIds);
  const presence = new PeerPresence(read, (name, ...payload) => left.push(name, ...payload));
  const pass = () => vi.advanceTimersByTimeAsync(60_000);
  for (const userId of ['anna', 'ben', 'carl']) presence.joined(userId);

  read.mockRejectedValueOnce(new Error('fetch failed'));
  await pass();
  expect(left).toEqual([]);

  // Ben returns while the answer is under way. That gives him a new mark, so his absence from the
  // list doesn't count, and only Anna is reported.
  read.mockImplementationOnce(async () => {
    presence.joined('ben');
    return ['carl'];
  });
  await pass();
  expect(left).toEqual(['onChatPresenceLeave', { userId: 'anna' }]);

  // With the last peer gone the timer is cleared, so another minute brings no request.
  presence.left('ben');
  presence.left('carl');
  read.mockClear();
  await pass();
  expect(read).not.toHaveBeenCalled();
});

/*
 * Checks how long a table is held back and when the next push comes, on clocks that the tests set
 * themselves, so nothing really waits. `SyncBackoff` reads its time from a function, and
 * `FollowUp` gets its timer passed in.
 */
import { expect, it } from 'vitest';
import { WorldTime } from '../simulation/world-time';
import { FollowUp, SyncBackoff } from './backoff';

it('backs off a rate-limited table for as long as the server asks, counting a failure once', () => {
  let now = 0;
  const backoff = new SyncBackoff(() => now);
  const limited = { status: 429, retryAfterMs: 60_000 };
  backoff.noteFailureOnce('tasks', limited);
  backoff.noteFailureOnce('tasks', limited);
  expect([backoff.retryInMs('tasks'), backoff.retryInMs('epics')]).toEqual([60_000, 0]);
  now = 59_000;
  expect(backoff.retryInMs('tasks')).toBe(1000);
  // A clock that is set back must not lock the table.
  now = -1;
  expect(backoff.retryInMs('tasks')).toBe(0);
  now = 1000;
  backoff.noteRowSuccess('tasks');
  expect(backoff.retryInMs('tasks')).toBe(0);
});

it('waits longer after every refusal, and never sooner than the server says', () => {
  const backoff = new SyncBackoff(() => 0);
  const followUp = new FollowUp(
    () => () => {},
    () => {},
  );
  // Each round passes a new error object, so each counts as a failure. The own wait doubles from
  // 1500 to 3000, 6000 and 12,000; the server's 4000 outweighs the first, its 1000 none of the
  // later ones.
  const waits = [4000, undefined, 1000, 1000].map((retryAfterMs) => {
    backoff.noteFailureOnce('tasks', { status: 429, retryAfterMs });
    return [backoff.retryInMs('tasks'), followUp.delayAfterFailure(retryAfterMs ?? null)];
  });
  expect(waits).toEqual([4000, 3000, 6000, 12_000].map((ms) => [ms, ms]));
});

it('does not hold a table back for being offline', () => {
  const backoff = new SyncBackoff(() => 0);
  backoff.noteFailureOnce('tasks', new TypeError('fetch failed'));
  expect(backoff.retryInMs('tasks')).toBe(0);
});

it('pushes again after 1.5 s at the soonest, once, and sooner than planned after an edit', async () => {
  const time = new WorldTime();
  const begun = time.now();
  const pushes: number[] = [];
  const followUp = new FollowUp(
    (ms, run) => time.after(ms, run),
    () => pushes.push(time.now() - begun),
  );
  followUp.arm(200);
  followUp.arm(0);
  await time.pass(10_000);
  followUp.arm(300_000);
  followUp.hasten();
  await time.pass(600_000);
  // 200 is raised to 1500 and the second `arm` ignored. `hasten` then swaps 300,000 for 1500,
  // counted from 10,000; the cancelled timer adds no third push.
  expect(pushes).toEqual([1500, 11_500]);
});

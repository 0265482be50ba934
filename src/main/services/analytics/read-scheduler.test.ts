/*
 * Checks when the scheduler yields and in which order waiting jobs run, with a clock that moves
 * only when a test moves it.
 */
import { setImmediate } from 'node:timers/promises';
import { expect, it, vi } from 'vitest';
import { AnalyticsReadScheduler } from './read-scheduler';

it.each([
  ['31 quick reads', 0, 31, 1],
  ['32 quick reads', 0, 32, 2],
  ['a slow read', 8, 1, 2],
  ['a clock that ran backwards', -1, 1, 2],
])('yields at first, and then after %s', async (_, elapsed, reads, yields) => {
  let now = 100;
  const yieldTurn = vi.fn(async () => {});
  const scheduler = new AnalyticsReadScheduler(() => now, yieldTurn);
  const checkpoint = () => scheduler.checkpoint(() => {});
  // Both arrive before any slice has begun and share one yield, which is the 1 in every expected
  // count. It also resets the read counter, so the 32nd read afterwards is the first to be due by
  // number.
  await Promise.all([checkpoint(), checkpoint()]);
  now += elapsed;
  for (let read = 0; read < reads; read += 1) await checkpoint();
  expect(yieldTurn).toHaveBeenCalledTimes(yields);
});

it('lets the loop turn between the slow queries of jobs that started together', async () => {
  let time = 0;
  const steps: string[] = [];
  const scheduler = new AnalyticsReadScheduler(
    () => time,
    () => setImmediate().then(() => steps.push('turn')),
  );
  const read = (job: string) =>
    scheduler.inTurn(
      () => {},
      () => {
        // Longer than the 8 ms slice, so the job that waited for the same yield must wait for
        // another.
        time += 10;
        steps.push(job);
      },
    );
  await Promise.all(['a', 'b'].map((job) => read(job).then(() => read(job))));
  expect(steps).toEqual(['turn', 'a', 'turn', 'b', 'turn', 'a', 'turn', 'b']);
});

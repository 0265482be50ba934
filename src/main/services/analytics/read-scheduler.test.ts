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
  await Promise.all([checkpoint(), checkpoint()]);
  now += elapsed;
  for (let read = 0; read < reads; read += 1) await checkpoint();
  expect(yieldTurn).toHaveBeenCalledTimes(yields);
});

/*
 * Checks that callbacks for one frame share a task: the microtask queued by the first runs after
 * the second, and a released callback doesn't run.
 */
import { expect, it } from 'vitest';
import { afterPaint } from './after-paint';

it('runs all that wait for a frame in one go, which React then draws together', async () => {
  const order: string[] = [];
  afterPaint(() => {
    order.push('first');
    queueMicrotask(() => order.push('a step between them'));
  });
  const release = afterPaint(() => order.push('released'));
  afterPaint(() => order.push('second'));
  release();
  await new Promise<void>((painted) => void afterPaint(painted));
  expect(order).toEqual(['first', 'second', 'a step between them']);
});

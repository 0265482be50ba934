/*
 * Fixes the random draw to pin both ends of the jitter: attempt 1 with draw 0 gives 2,000 × 0.8 =
 * 1,600 ms.
 */
import { expect, it } from 'vitest';
import { computeMqttReconnectDelay } from './reconnect-delay';

it.each([
  [1, false, 0, 1_600],
  [1, false, 1, 2_400],
  [-3, false, 0.5, 1_000],
  [6, false, 0, 48_000],
  [50, false, 0, 48_000],
  [50, false, 7, 60_000],
  [50, true, -1, 240_000],
  [1, true, 1, 300_000],
])('attempt %i, slow %s, draw %f: %i ms', (attempt, slow, draw, delay) => {
  expect(computeMqttReconnectDelay(attempt, slow, () => draw)).toBe(delay);
});

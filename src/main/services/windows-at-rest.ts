import { setTimeout as pause } from 'node:timers/promises';
import { desktop } from '../platform/current';

/** Longer than the pauses between a screen's requests. */
const REST_MS = 250;
const STEP_MS = 50;

/**
 * For work that nobody waits for: while a screen opens, its requests come first. A user who never
 * stops delays each step of the work by `longestMs`, but doesn't keep it from being done at all.
 */
export async function untilWindowsRest(longestMs = 2000): Promise<void> {
  const { requests } = desktop();
  const isBusy = () => performance.now() - requests.lastAskedAt < REST_MS;
  const end = performance.now() + longestMs;
  while (isBusy() && performance.now() < end) await pause(STEP_MS);
}

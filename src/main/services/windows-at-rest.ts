import { setTimeout as pause } from 'node:timers/promises';
import { desktop } from '../platform/current';

const REST_MS = 100;
const STEP_MS = 25;
/** A user who never stops must not keep the work from being done at all. */
const LONGEST_MS = 500;

/** For work that nobody waits for: while a screen opens, its requests come first. */
export async function untilWindowsRest(): Promise<void> {
  const { requests } = desktop();
  const isBusy = () => performance.now() - requests.lastAskedAt < REST_MS;
  const end = performance.now() + LONGEST_MS;
  while (isBusy() && performance.now() < end) await pause(STEP_MS);
}

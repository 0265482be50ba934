import { setImmediate } from 'node:timers/promises';

let turns = Promise.resolve();

/**
 * Await it before a step that takes more than a few milliseconds. Such steps then run one per turn
 * of the event loop, so a window waits for one of them at most, however many downloads are running.
 */
export function heavyTurn(): Promise<void> {
  // Twice: a request that came in behind the network's work is served before the step, not after.
  turns = turns.then(() => setImmediate()).then(() => setImmediate());
  return turns;
}

import { setImmediate } from 'node:timers/promises';

let turns = Promise.resolve();

/**
 * Await it before a step that takes more than a few milliseconds. Such steps then run one per turn
 * of the event loop, so a window waits for one of them at most, however many downloads are running.
 */
export function heavyTurn(): Promise<void> {
  turns = turns.then(() => setImmediate());
  return turns;
}

// @vitest-environment jsdom
import { captureLog } from '@main/testing/captured-log';
import fc from 'fast-check';
import { afterAll, it } from 'vitest';
import { liveThrough, type Steps, someSteps } from './live-through';
import type { ActionName } from './trainer-actions';

const log = captureLog();
afterAll(() => log.release());

/** A quick sample; `npm run simulate` lives through any number. */
const { QUORVANDEL_LIVES: lives, QUORVANDEL_SEED: seed } = process.env;

/** Short histories that different screens once told differently. */
const FOUND: readonly (readonly ActionName[])[] = [
  ['archive a workout plan or take it back', 'move an end'],
  ['switch a habit off or on'],
  ['close or reopen a supplement plan'],
];

// A plain run takes twenty lives with seed 1 and so repeats itself. With a number of lives but no
// seed, fast-check draws a seed and reports it on failure. The examples run first and count
// towards the number; in the first, the two actions have an after of 0 and 1.
it('shows the same history of a client on every screen, and never another past', async () => {
  await fc.assert(fc.asyncProperty(fc.boolean(), someSteps, liveThrough), {
    numRuns: Number(lives ?? 20),
    examples: FOUND.map((actions): [boolean, Steps] => [
      false,
      actions.map((action, after) => ({ after, action, pick: 0, days: 9 })),
    ]),
    ...((seed || !lives) && { seed: Number(seed ?? 1) }),
  });
}, 3_600_000);

// @vitest-environment jsdom
import { captureLog } from '@main/testing/captured-log';
import fc from 'fast-check';
import { afterAll, it } from 'vitest';
import { liveThrough, someSteps } from './live-through';

const log = captureLog();
afterAll(() => log.release());

/** A quick sample; `npm run simulate` lives through any number. */
const { QUORVANDEL_LIVES: lives, QUORVANDEL_SEED: seed } = process.env;

it('shows the same history of a client on every screen, and never another past', async () => {
  // With neither variable set, 20 runs on seed 1 repeat exactly. With only a number of lives
  // given, no seed is passed, so fast-check draws a new one each time.
  await fc.assert(fc.asyncProperty(fc.boolean(), someSteps, liveThrough), {
    numRuns: Number(lives ?? 20),
    ...((seed || !lives) && { seed: Number(seed ?? 1) }),
  });
}, 3_600_000);

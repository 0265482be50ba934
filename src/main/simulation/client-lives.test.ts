// @vitest-environment jsdom
import { captureLog } from '@main/testing/captured-log';
import fc from 'fast-check';
import { afterAll, it } from 'vitest';
import type { Question } from './client-screens';
import { liveThrough, someSteps } from './live-through';
import { ACTIONS, type ActionName } from './trainer-actions';

const log = captureLog();
afterAll(() => log.release());

/** A quick sample; `npm run simulate` lives through any number. */
const { QUORVANDEL_LIVES: lives, QUORVANDEL_SEED: seed } = process.env;

const questions: readonly Question[] = [
  'trainings due',
  'target in kcal',
  'doses due',
  'habits due',
  'check-ins due',
  'meals to be logged',
  'workout plans in force',
  'supplement plans in force',
];
/** A new schedule of these still counts for the days before it, since their rows keep no old one. */
const REWRITING: readonly ActionName[] = ['reschedule a habit', 'reschedule a supplement'];
const actions = (Object.keys(ACTIONS) as ActionName[]).filter((name) => !REWRITING.includes(name));

it('shows the same history of a client on every screen, and never another past', async () => {
  await fc.assert(
    fc.asyncProperty(someSteps(actions), (steps) => liveThrough(steps, questions)),
    { numRuns: Number(lives ?? 20), ...((seed || !lives) && { seed: Number(seed ?? 1) }) },
  );
}, 3_600_000);

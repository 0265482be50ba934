/*
 * Plays a random series of trainer actions in one client's life and throws at the first
 * contradiction between screens, between a past day then and now, or between screens and phone.
 * fast-check supplies the steps: a wait, an action and its dice. After each wait, and after each
 * action that did something, the screens are looked at again and compared with the look before,
 * which the new one then replaces.
 */
import fc from 'fast-check';
import { ClientLife } from './client-life';
import { faultsNow, type Look, look, rewrittenDays } from './life-rules';
import { phoneFaults } from './phone-agrees';
import { ACTIONS, type ActionName, act, beginLife, correctTexts } from './trainer-actions';

const FAULTS_SHOWN = 3;

/** What a trainer does, and how many days after the step before. */
const step = fc.record({
  after: fc.nat(9),
  action: fc.constantFrom(...(Object.keys(ACTIONS) as ActionName[])),
  pick: fc.nat(3),
  days: fc.nat(12),
});

export const someSteps = fc.array(step, { maxLength: 8 });

export type Steps = typeof someSteps extends fc.Arbitrary<infer Some> ? Some : never;

/** Throws at the first fault, with the history that led to it. */
export async function liveThrough(isPrepared: boolean, steps: Steps): Promise<void> {
  const life = await ClientLife.begin();
  const refuse = (faults: readonly (readonly [string, readonly string[]])[]) => {
    // Only the first question with a fault is reported, with at most three of its lines.
    const [found] = faults.filter(([, lines]) => lines.length > 0);
    if (!found) return;
    const [question, lines] = found;
    const title = `${question}, as seen on ${life.today}:`;
    throw new Error([...life.history, title, ...lines.slice(0, FAULTS_SHOWN)].join('\n'));
  };
  /** Looks again; the days before `until` must look as they did. */
  const lookAgain = async (last: Look, until: string) => {
    const now = await look(life);
    refuse(faultsNow(life, now));
    refuse(rewrittenDays(last, now, until));
    refuse(phoneFaults(life, now.screens));
    return now;
  };
  try {
    await beginLife(life, isPrepared);
    let last = await look(life);
    refuse(faultsNow(life, last));
    for (const { after, action, ...dice } of steps) {
      if (after > 0) {
        await life.letDaysPass(after);
        last = await lookAgain(last, last.today);
      }
      // Taken before the action, so that what the trainer does today may change today and later,
      // but no day before.
      const { today } = life;
      if (!(await act(life, action, dice))) continue;
      last = await lookAgain(last, today);
    }
    await life.letDaysPass(1);
    last = await lookAgain(last, last.today);
    life.note('corrects all names and notes');
    await correctTexts(life);
    // Days are compared as text, and a letter sorts after any digit, so this limit puts every day
    // under the check, future ones included.
    await lookAgain(last, 'the end of all days');
  } finally {
    life.end();
  }
}

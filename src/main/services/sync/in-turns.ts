import { heavyTurn } from '../heavy-turn';
import { captureIdentity } from '../sdk/identity-guard';

/** After a start the rows come from the disk, and a step may take several times this. */
const TURN_MS = 5;

/**
 * Takes short steps of a long work, and lets the windows be served in between. Returns null when the
 * account changes meanwhile: what is left concerns a mirror that is gone.
 */
export async function inTurns<Step, Result>(
  steps: Generator<Step, Result>,
  follow: (step: Step) => void = () => {},
): Promise<Result | null> {
  const identity = captureIdentity();
  let turnBegan = performance.now();
  for (;;) {
    const step = steps.next();
    if (step.done) return step.value;
    follow(step.value);
    if (performance.now() - turnBegan < TURN_MS) continue;
    await heavyTurn();
    if (!identity.isSame()) return null;
    turnBegan = performance.now();
  }
}

import { setImmediate as nextLoopTurn } from 'node:timers/promises';
import { slices } from '@shared/core/slices';

const ROWS_PER_TURN = 2000;

/** A list may hold 50,000 rows, and the windows must be served while it is worked through. */
export async function* inTurns<T>(list: readonly T[]): AsyncGenerator<readonly T[]> {
  for (const slice of slices(list, ROWS_PER_TURN)) {
    yield slice;
    if (list.length > ROWS_PER_TURN) await nextLoopTurn();
  }
}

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

/** A merge sort: sorting two sorted halves only merges them, which is short enough for one turn. */
export async function sortInTurns<T>(
  list: readonly T[],
  compare: (a: T, b: T) => number,
): Promise<T[]> {
  if (list.length <= ROWS_PER_TURN) return list.toSorted(compare);
  const middle = list.length >> 1;
  const first = await sortInTurns(list.slice(0, middle), compare);
  const second = await sortInTurns(list.slice(middle), compare);
  await nextLoopTurn();
  return first.concat(second).sort(compare);
}

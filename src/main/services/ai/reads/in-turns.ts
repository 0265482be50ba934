import { slices } from '@shared/core/slices';
import { heavyTurn } from '../../heavy-turn';

const ROWS_PER_TURN = 1000;

/** A list may hold 50,000 rows, and the windows must be served while it is worked through. */
export async function* inTurns<T>(list: readonly T[]): AsyncGenerator<readonly T[]> {
  for (const slice of slices(list, ROWS_PER_TURN)) {
    yield slice;
    if (list.length > ROWS_PER_TURN) await heavyTurn();
  }
}

export async function filterInTurns<T>(list: readonly T[], keeps: (item: T) => boolean) {
  const kept: T[] = [];
  for await (const slice of inTurns(list)) kept.push(...slice.filter(keeps));
  return kept;
}

/** A stable merge sort. */
export async function sortInTurns<T extends object>(
  list: readonly T[],
  compare: (a: T, b: T) => number,
): Promise<T[]> {
  if (list.length <= ROWS_PER_TURN) return list.toSorted(compare);
  const middle = list.length >> 1;
  const first = await sortInTurns(list.slice(0, middle), compare);
  const second = await sortInTurns(list.slice(middle), compare);
  const merged: T[] = [];
  let [i, j] = [0, 0];
  for (let a = first[i], b = second[j]; a && b; a = first[i], b = second[j]) {
    if (merged.length % ROWS_PER_TURN === 0) await heavyTurn();
    const takesFirst = compare(a, b) <= 0;
    merged.push(takesFirst ? a : b);
    if (takesFirst) i += 1;
    else j += 1;
  }
  return merged.concat(first.slice(i), second.slice(j));
}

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

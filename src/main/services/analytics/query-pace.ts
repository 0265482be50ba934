import { clamp } from '@shared/core/numbers';

const QUERY_MS = 4;
const FIRST_IDS = 4;
const GROWTH = 4;

/**
 * How many ids a query may ask for at a time. One that takes longer asks for fewer the next time,
 * and the other way round. The first one can't know: a busy client alone may take 5 ms.
 */
export class QueryPace {
  #ids = FIRST_IDS;

  constructor(private readonly most: number) {}

  get ids(): number {
    return this.#ids;
  }

  /** Runs a query for so many ids. */
  run<Result>(ids: number, query: () => Result): Result {
    const start = performance.now();
    const result = query();
    const fitting = Math.ceil((ids * QUERY_MS) / (performance.now() - start));
    this.#ids = clamp(fitting, 1, Math.min(GROWTH * this.#ids, this.most));
    return result;
  }
}

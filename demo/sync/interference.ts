import type { TableName } from '@shared/sdk/schema/tables';
import type { Mutation, MutationError } from './mutation';

/**
 * What a test does to a mutation: refuses it, or drops it while the response names it as a success
 * (`lost`) or in neither list (`unnamed`).
 */
export type Interference = 'lost' | 'unnamed' | MutationError;

interface Placed {
  readonly table: TableName;
  readonly row: string | undefined;
  readonly what: Interference;
  left: number;
}

/** Mutations that a test has marked to go wrong. */
export class Interferences {
  readonly #placed = new Set<Placed>();

  /** For the next mutations of a table, or of one of its rows; the returned function cancels it. */
  next(
    table: TableName,
    what: Interference,
    { row, times = 1 }: { readonly row?: string; readonly times?: number } = {},
  ): () => void {
    const placed: Placed = { table, row, what, left: times };
    this.#placed.add(placed);
    return () => void this.#placed.delete(placed);
  }

  take({ table, payload }: Mutation): Interference | null {
    for (const placed of this.#placed) {
      if (placed.table !== table || (placed.row ?? payload.id) !== payload.id) continue;
      placed.left -= 1;
      if (placed.left <= 0) this.#placed.delete(placed);
      return placed.what;
    }
    return null;
  }
}

/*
 * Remembers the result of each mutation under its sender and id. `recall` gives a repeated
 * mutation its earlier outcome, or null if it is new, and `keep` records one afterwards. `state`
 * returns entries in the form the constructor takes, so the memory can be carried over.
 */
import type { TableName } from '@shared/sdk/schema/tables';
import { digest } from '../people/tokens';
import type { Row } from '../tables/stored-table';
import { type Mutation, type MutationError, MutationRefusal } from './mutation';

const MOST_KEPT = 10_000;

export type Outcome =
  | {
      readonly applied: 'create' | 'update' | 'delete';
      readonly table: TableName;
      readonly row: Row;
    }
  | { readonly refused: MutationError };

interface Kept {
  readonly content: string;
  readonly outcome: Outcome;
}

/**
 * What became of each mutation, so that one that is sent again gets its earlier result and isn't
 * applied again.
 */
export class Outcomes {
  readonly #kept: Map<string, Kept>;

  constructor(state: Iterable<readonly [string, Kept]> = []) {
    this.#kept = new Map(state);
  }

  get state(): readonly (readonly [string, Kept])[] {
    return [...this.#kept];
  }

  recall(userId: string, mutation: Mutation): Outcome | null {
    const kept = this.#kept.get(keyOf(userId, mutation));
    if (!kept) return null;
    // The id alone isn't enough: the same id with another table, operation or payload is refused
    // instead of getting a result that isn't its own.
    if (kept.content === contentOf(mutation)) return kept.outcome;
    throw new MutationRefusal('idempotency_mismatch', 'This mutation id belongs to another change');
  }

  keep(userId: string, mutation: Mutation, outcome: Outcome): void {
    // An internal error says nothing about the change itself.
    if ('refused' in outcome && outcome.refused.code === 'unknown_error') return;
    this.#kept.set(keyOf(userId, mutation), { content: contentOf(mutation), outcome });
    const oldest = this.#kept.keys().next();
    // A map keeps the order of insertion, so its first key is the oldest. The 10,001st entry
    // pushes out the first.
    if (this.#kept.size > MOST_KEPT && !oldest.done) this.#kept.delete(oldest.value);
  }
}

const keyOf = (userId: string, { id }: Mutation) => `${userId}/${id}`;

/**
 * The order of the payload's keys counts, since JSON text preserves it.
 */
const contentOf = ({ table, operation, payload }: Mutation) =>
  digest(JSON.stringify([table, operation, payload]));

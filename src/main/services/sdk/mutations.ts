import { randomUUID } from 'node:crypto';
import { FNV_BASIS, fnv1a } from '@shared/core/fnv1a';
import { uuidFromHex } from '@shared/core/uuid-from-hex';
import type { ServerRow } from '@shared/sdk/change-set';

export type MutationOperation = 'create' | 'update' | 'delete';

/** One change of one row, as the server's batch route takes it. */
export interface Mutation {
  readonly id: string;
  readonly table: string;
  readonly operation: MutationOperation;
  readonly payload: ServerRow;
}

const SALTS = [0, 0xdeadbeef, 0xcafebabe, 0x0badf00d] as const;

/**
 * The same id for the same change of a row at every retry, so that the server replays its result
 * for a repeated mutation instead of applying it twice. A row without a stamp gets a random id.
 */
export function stableMutationId(
  table: string,
  operation: MutationOperation,
  payload: ServerRow,
): string {
  const { id, updated_at: stamp } = payload;
  if (typeof id !== 'string' || !id || typeof stamp !== 'string' || !stamp) return randomUUID();
  const seed = [table, operation, id, stamp].join('|');
  return uuidFromHex(SALTS.map((salt) => fnv1a(seed, FNV_BASIS ^ salt)).join(''));
}

export const deleteMutation = (table: string, id: string): Mutation => ({
  id: randomUUID(),
  table,
  operation: 'delete',
  payload: { id },
});

const rowMutation = (
  table: string,
  operation: MutationOperation,
  payload: ServerRow,
): Mutation => ({ id: stableMutationId(table, operation, payload), table, operation, payload });

/** Rows to write and ids to delete; members beside these are never sent. */
export interface OutgoingChanges {
  readonly inserts?: readonly ServerRow[];
  readonly updates?: readonly ServerRow[];
  readonly deletes?: readonly string[];
}

export function mutationsOf(table: string, changes: OutgoingChanges): Mutation[] {
  return [
    ...(changes.inserts ?? []).map((row) => rowMutation(table, 'create', row)),
    ...(changes.updates ?? []).map((row) => rowMutation(table, 'update', row)),
    ...(changes.deletes ?? []).map((id) => deleteMutation(table, id)),
  ];
}

/*
 * Sorts one table's rows into those that redaction rewrites and those it drops, then carries the
 * result out. The callback given to `redactRows` decides about each row, and the `TableRedaction`
 * that comes back can be tested, written to the store or turned into a change set. Nothing is
 * stored before `storeRedaction` runs, so a caller can wrap it in a transaction of its own.
 */
import { healthMediaFields, healthMediaReferences } from '@shared/health/health-redaction';
import { EMPTY_CHANGE_SET, type SyncChangeSet } from '@shared/sdk/change-set';
import type { SdkStorageService } from '../sdk-storage';
import { type MirrorRow, rowKeyFor } from '../store/rows';

/** The result of redacting one table's stored rows. */
export interface TableRedaction {
  readonly table: string;
  readonly rewritten: readonly MirrorRow[];
  /** Storage keys of the rows that are deleted. */
  readonly dropped: readonly string[];
}

/** The media that a row showed and its redacted form no longer does. */
export function lostMedia(row: MirrorRow, redacted: MirrorRow | null): string[] {
  return healthMediaFields
    .filter((field) => !redacted || redacted[field] !== row[field])
    .flatMap((field) => healthMediaReferences(row[field]));
}

export function redactRows(
  table: string,
  rows: readonly MirrorRow[],
  redact: (row: MirrorRow) => MirrorRow | null,
): TableRedaction {
  const rewritten: MirrorRow[] = [];
  const dropped: string[] = [];
  for (const row of rows) {
    const key = rowKeyFor(table, row);
    const redacted = redact(row);
    // Identity marks a row as unchanged: a callback that returns an equal copy would have the row
    // written again. The callback has already run for a row without a key.
    if (key === null || redacted === row) continue;
    if (redacted) rewritten.push(redacted);
    else dropped.push(key);
  }
  return { table, rewritten, dropped };
}

export const changesRows = ({ rewritten, dropped }: TableRedaction) =>
  rewritten.length > 0 || dropped.length > 0;

export function storeRedaction(
  store: SdkStorageService,
  { table, rewritten, dropped }: TableRedaction,
): void {
  store.deleteRows(table, dropped, false);
  store.storeRows(table, rewritten);
}

export const changeSetOf = ({ rewritten, dropped }: TableRedaction): SyncChangeSet => ({
  ...EMPTY_CHANGE_SET,
  updates: rewritten,
  deletes: dropped,
});

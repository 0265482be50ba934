import { isRecord, parseJson, type UnknownRecord } from '@shared/core/guards';
import type { MirrorRow } from './rows';

/**
 * The changes in one stored row of a queue, which holds them as a JSON text of its own. A row or
 * a list that can't be read counts as empty.
 */
export function queuedChanges(row: unknown): readonly UnknownRecord[] {
  const data = typeof row === 'string' ? parseJson(row) : row;
  if (!isRecord(data) || typeof data.changes !== 'string') return [];
  const changes = parseJson(data.changes);
  return Array.isArray(changes) ? changes.filter(isRecord) : [];
}

/** The stored row of a queue after each change was replaced or, for null, dropped. */
export function reviseChanges(
  row: MirrorRow,
  revise: (change: UnknownRecord) => object | null,
): { readonly row: MirrorRow; readonly dropped: readonly UnknownRecord[] } {
  const changes = queuedChanges(row);
  const revised = changes.map(revise);
  const kept = revised.filter((change) => change !== null);
  const isSame = revised.every((change, index) => change === changes[index]);
  return {
    row: isSame ? row : { ...row, changes: JSON.stringify(kept) },
    dropped: changes.filter((_, index) => revised[index] === null),
  };
}

/** The stored row of a queue without the changes that are dropped; the row itself when all stay. */
export const withoutChanges = (row: MirrorRow, goes: (change: UnknownRecord) => boolean) =>
  reviseChanges(row, (change) => (goes(change) ? null : change));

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

/** The stored row of a queue without the changes that are dropped; the row itself when all stay. */
export function withoutChanges(
  row: MirrorRow,
  goes: (change: UnknownRecord) => boolean,
): { readonly row: MirrorRow; readonly dropped: number } {
  const changes = queuedChanges(row);
  const kept = changes.filter((change) => !goes(change));
  const dropped = changes.length - kept.length;
  return { row: dropped === 0 ? row : { ...row, changes: JSON.stringify(kept) }, dropped };
}

import { isRecord, parseJson, type UnknownRecord } from '@shared/guards';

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

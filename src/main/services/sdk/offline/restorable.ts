import type { MirrorRow } from '../../persistence/sdk-storage';
import type { RowAuthor } from './row-defaults';

/** The tables whose deleted rows the recycle bin brings back. */
export const RESTORABLE_TABLES: ReadonlySet<string> = new Set([
  'workout_templates',
  'nutrition_templates',
  'supplement_templates',
  'surveys',
  'tasks',
  'exercises',
]);

/** Whether a deleted row may be brought back, or removed for good, by this person. */
export function isRestorable(
  table: string,
  row: MirrorRow | null,
  { userId, companyId }: RowAuthor,
): row is MirrorRow {
  if (!RESTORABLE_TABLES.has(table) || !row?.deleted_at) return false;
  return row.company_id ? row.company_id === companyId : Boolean(userId) && row.user_id === userId;
}

/**
 * Marks a deleted row that the server has never seen, because it was created and deleted while
 * nothing could be sent. Restoring it has to create it.
 */
const NEVER_SENT = '__neverSent';

export const asNeverSent = (row: MirrorRow): MirrorRow => ({ ...row, [NEVER_SENT]: true });

export const wasNeverSent = (row: MirrorRow): boolean => row[NEVER_SENT] === true;

export function withoutMark(row: MirrorRow): MirrorRow {
  const { [NEVER_SENT]: _, ...fields } = row;
  return fields;
}

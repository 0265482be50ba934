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

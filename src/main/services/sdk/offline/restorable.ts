import { mayRestore, RESTORABLE_TABLES } from '@shared/sdk/recyclable';
import type { MirrorRow } from '../../persistence/sdk-storage';
import type { RowAuthor } from './row-defaults';

export { RESTORABLE_TABLES };

/** Whether a deleted row may be brought back, or removed for good, by this person. */
export function isRestorable(
  table: string,
  row: MirrorRow | null,
  author: RowAuthor,
): row is MirrorRow {
  if (!RESTORABLE_TABLES.has(table) || !row?.deleted_at) return false;
  return mayRestore({ company_id: row.company_id, user_id: row.user_id }, author);
}

import type { UnknownRecord } from '@shared/core/guards';
import type { Row } from '../tables/stored-table';

/** Each member archives for themselves. In the demo's data, the first member has. */
function archiversOf({ archived_by, is_archived, created_by }: UnknownRecord): readonly unknown[] {
  if (Array.isArray(archived_by)) return archived_by;
  return is_archived ? [created_by] : [];
}

export function asSeenBy(userId: string, stored: Row): Row {
  const { archived_by: _, ...conversation } = stored;
  return { ...conversation, is_archived: archiversOf(stored).includes(userId) };
}

/** The columns to store for a conversation that this member has changed. */
export function asStored(
  userId: string,
  { is_archived, ...columns }: UnknownRecord,
  stored: Row | undefined,
): UnknownRecord {
  if (typeof is_archived !== 'boolean') return columns;
  const others = archiversOf(stored ?? {}).filter((id) => id !== userId);
  return { ...columns, archived_by: is_archived ? [...others, userId] : others };
}

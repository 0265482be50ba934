import { asRecord, type UnknownRecord } from '@shared/core/guards';
import type { Row } from '../tables/stored-table';

/** Each member archives for themselves: a conversation keeps who has, and shows everybody their own. */
const archiversOf = (conversation: unknown): readonly unknown[] => {
  const { archived_by } = asRecord(conversation);
  return Array.isArray(archived_by) ? archived_by : [];
};

export function asSeenBy(userId: string, { archived_by, ...conversation }: Row): Row {
  return { ...conversation, is_archived: archiversOf({ archived_by }).includes(userId) };
}

/** The columns to store for a conversation that this member has changed. */
export function asStored(
  userId: string,
  { is_archived, ...columns }: UnknownRecord,
  stored: Row | undefined,
): UnknownRecord {
  if (typeof is_archived !== 'boolean') return columns;
  const others = archiversOf(stored).filter((id) => id !== userId);
  return { ...columns, archived_by: is_archived ? [...others, userId] : others };
}

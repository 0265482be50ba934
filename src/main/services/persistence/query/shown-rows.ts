import { isPastRow } from '@shared/days/past-rows';
import type { MirrorRow } from '../store/rows';

/** Which deleted rows a query sees beside the live ones. */
export interface DeletedRows {
  readonly includeDeleted?: boolean | undefined;
  /** Those that keep the past of others (`@shared/days/past-rows`), and no others unless both are set. */
  readonly withPast?: boolean | undefined;
}

const IS_PAST = `id GLOB '${'[0-9]'.repeat(8)}-????-8*'`;

export function shownSql({ includeDeleted, withPast }: DeletedRows): string {
  if (withPast) return includeDeleted ? '1' : `(deleted_at IS NULL OR ${IS_PAST})`;
  return includeDeleted ? `NOT ${IS_PAST}` : 'deleted_at IS NULL';
}

export const isShown = (
  row: MirrorRow,
  { includeDeleted = false, withPast = false }: DeletedRows,
): boolean => (isPastRow({ id: String(row.id) }) ? withPast : !row.deleted_at || includeDeleted);

import { isText } from '@shared/core/guards';
import type { MirrorReader } from '../persistence/reader/mirror-reader';

type NamedTable = 'exercises' | 'habits' | 'progress_metrics' | 'surveys' | 'workouts';

type Id = string | null | undefined;

/** Looks up the names of some rows. Deleted ones count: they still name the past. */
export function nameMap(reader: MirrorReader, table: NamedTable, ids: readonly Id[]) {
  const wanted = new Set(ids.filter(isText));
  const rows = wanted.size ? reader.byIds(table, wanted, { includeDeleted: true }) : null;
  return (id: Id): string | null => rows?.get(id ?? '')?.name?.trim() || null;
}

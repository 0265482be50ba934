import { partsOf, wholeOf } from '@shared/sdk/schema/references';
import type { MirrorRow, SdkStorageService } from '../../persistence/sdk-storage';
import { isLater } from '../../persistence/store/instants';
import { isForeign } from './change/foreign-version';
import { isRemoval, type PendingChange } from './change/pending-change';

/** The rows of `part` that belong to the row with that id. */
export function rowsWithin(
  store: SdkStorageService,
  part: string,
  id: unknown,
): readonly MirrorRow[] {
  const sql = `SELECT data FROM "${part}" WHERE +deleted_at IS NULL AND json_extract(data, '$.${wholeOf(part)?.column}') = ?`;
  store.warnIfScanning(sql, [String(id)]);
  return store.getRowsSql(part, sql, [String(id)]);
}

export const partsIn = (
  store: SdkStorageService,
  table: string,
  id: unknown,
): readonly MirrorRow[] =>
  partsOf(table).flatMap((part) =>
    rowsWithin(store, part, id).flatMap((row) => [row, ...partsIn(store, part, row.id)]),
  );

/** A change that was kept over a forced sign-out, since which the mirror was downloaded anew. */
export function besideMirror(
  store: SdkStorageService,
  change: PendingChange,
  row: MirrorRow,
): PendingChange {
  if (!isRemoval(change)) return change;
  const newer = isForeign(change.table, row, null, change)
    ? row
    : partsIn(store, change.table, change.id).find((part) =>
        isLater(part.updated_at, change.knownUntil),
      );
  return newer ? { ...change, overtaken: String(newer.updated_at) } : change;
}

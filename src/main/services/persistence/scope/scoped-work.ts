import { isRecord } from '@shared/core/guards';
import { withoutChanges } from '../store/queued-changes';
import type { MirrorRow } from '../store/rows';

/** Whether a row, or a change that waits for it, is part of what a purge has found. */
export type Matches = (id: string, data?: MirrorRow) => boolean;

/** The stored row of a queue without the changes that a purge covers. */
export function withoutMatching(
  row: MirrorRow,
  matcherOf: (table: string) => Matches,
  table = String(row.table_name ?? row.id),
): ReturnType<typeof withoutChanges> {
  const matches = matcherOf(table);
  return withoutChanges(row, (change) =>
    matches(String(change.id), isRecord(change.data) ? { ...change.data } : { ...change }),
  );
}

/** Whether a purge covers a parked change. */
export function isCovered(entry: MirrorRow, matcherOf: (table: string) => Matches): boolean {
  const data = isRecord(entry.change) ? entry.change.data : undefined;
  return matcherOf(String(entry.table))(
    String(entry.row_id),
    isRecord(data) ? { ...data } : undefined,
  );
}

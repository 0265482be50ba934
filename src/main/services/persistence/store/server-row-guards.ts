import { logger } from '@main/logger';
import { instantOf } from './instants';
import { queuedChanges } from './queued-changes';
import type { MirrorRow } from './rows';

/** Keeps the later of two ISO 8601 texts, which sort as their instants do. */
export function keepLatest(times: Map<string, string>, key: unknown, timestamp: unknown): void {
  if (typeof key !== 'string' || typeof timestamp !== 'string' || !key || !timestamp) return;
  const known = times.get(key);
  if (known === undefined || timestamp > known) times.set(key, timestamp);
}

/** The latest edit of each row in one stored row of pending changes. */
export function parsePendingTimestamps(dataJson: string): Map<string, string> {
  const times = new Map<string, string>();
  for (const { id, timestamp } of queuedChanges(dataJson)) keepLatest(times, id, timestamp);
  return times;
}

export interface PartitionedRows {
  /** The server's rows to write, in pulled order. */
  readonly applied: MirrorRow[];
  /** For every pulled row what the mirror holds afterwards. */
  readonly effective: MirrorRow[];
  readonly skipped: number;
}

/**
 * Holds back the server's copy of a row whose local edit still waits to be sent, unless the
 * server's is strictly newer than that edit.
 */
export function partitionServerRows(
  rows: readonly MirrorRow[],
  pendingTimes: ReadonlyMap<string, string>,
  getLocalRow: (key: string) => MirrorRow | null,
  keyOf: (row: MirrorRow) => string | null = ({ id }) => (typeof id === 'string' ? id : null),
): PartitionedRows {
  if (pendingTimes.size === 0) return { applied: [...rows], effective: [...rows], skipped: 0 };
  const applied: MirrorRow[] = [];
  const effective: MirrorRow[] = [];
  for (const row of rows) {
    const key = keyOf(row);
    const edited = key === null ? Number.NaN : instantOf(pendingTimes.get(key));
    const isNewer = Number.isNaN(edited) || instantOf(row.updated_at) > edited;
    const local = isNewer || key === null ? null : getLocalRow(key);
    if (!local) applied.push(row);
    effective.push(local ?? row);
  }
  return { applied, effective, skipped: rows.length - applied.length };
}

/** Columns that other responses of the server fill and its sync response leaves out. */
export const SYNC_DTO_ABSENT_COLUMNS: Readonly<Record<string, readonly string[]>> = {};

const arrived = new Set<string>();

/** Fills in the local values of columns that the server's sync response doesn't carry. */
export function preserveAbsentColumns(
  table: string,
  serverRow: MirrorRow,
  localRow: MirrorRow | null,
  absentColumns = SYNC_DTO_ABSENT_COLUMNS,
): MirrorRow {
  const columns = absentColumns[table];
  if (!columns || !localRow) return serverRow;
  const kept: MirrorRow = {};
  for (const column of columns) {
    if (column in serverRow) warnOfArrival(table, column);
    else if (localRow[column] !== undefined) kept[column] = localRow[column];
  }
  return Object.keys(kept).length === 0 ? serverRow : { ...serverRow, ...kept };
}

function warnOfArrival(table: string, column: string): void {
  const marker = `${table}.${column}`;
  if (arrived.has(marker)) return;
  arrived.add(marker);
  logger.warn(
    `[server-row-guard] Sync DTO for '${table}' now carries '${column}'; remove the table's entry in SYNC_DTO_ABSENT_COLUMNS so that server nulls win again`,
  );
}

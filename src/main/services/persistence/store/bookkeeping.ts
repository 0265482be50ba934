import { logger } from '@main/logger';
import type { StoreDatabase } from './connection';
import { isMissingTable } from './engine-errors';
import { prepareOnce } from './prepared-statements';
import { queuedChanges } from './queued-changes';
import type { MirrorRow } from './rows';
import { keepLatest, parsePendingTimestamps } from './server-row-guards';

export interface TableMetadata {
  readonly lastSyncAt: string | null;
  readonly lastModified: string | null;
  readonly rowCount: number;
}

export function getMetadata(db: StoreDatabase, table: string): TableMetadata {
  countStoredRows(db, table);
  const row = db
    .prepare<[string], [string | null, string | null, number]>(
      'SELECT last_sync_at, last_modified, row_count FROM _sync_metadata WHERE table_name = ?',
    )
    .raw()
    .get(table);
  const [lastSyncAt, lastModified, rowCount] = row ?? [null, null, 0];
  return { lastSyncAt: lastSyncAt || null, lastModified: lastModified || null, rowCount };
}

export interface TableStats {
  readonly name: string;
  readonly rowCount: number;
  readonly lastSync: string | null;
}

export function listMetadata(db: StoreDatabase): readonly TableStats[] {
  const tables = db.prepare<[], string>('SELECT table_name FROM _sync_metadata').pluck();
  for (const table of tables.all()) countStoredRows(db, table);
  return db
    .prepare<[], TableStats>(
      'SELECT table_name AS name, row_count AS rowCount, last_sync_at AS lastSync FROM _sync_metadata',
    )
    .all();
}

/**
 * Counts lazily after a write: in a large table that takes longer than storing a page of rows, and
 * a first synchronisation stores a thousand of them.
 */
function countStoredRows(db: StoreDatabase, table: string): void {
  const uncounted = db.prepare(
    'SELECT 1 FROM _sync_metadata WHERE table_name = ? AND row_count IS NULL',
  );
  if (!uncounted.get(table)) return;
  // Live rows as all less the deleted: the engine counts both without walking the table.
  db.prepare(
    `UPDATE _sync_metadata SET row_count = (SELECT COUNT(*) FROM "${table}")
      - (SELECT COUNT(*) FROM "${table}" WHERE deleted_at > '') WHERE table_name = ?`,
  ).run(table);
}

/**
 * The newest `updated_at` of a batch; the first of equal ones, and any valid timestamp before an
 * invalid one.
 */
export function newestUpdate(rows: readonly MirrorRow[]): string | null {
  let newest: string | null = null;
  let instant = Number.NaN;
  for (const { updated_at: text } of rows) {
    if (typeof text !== 'string' || !text) continue;
    const candidate = Date.parse(text);
    if (
      newest === null ||
      candidate > instant ||
      (Number.isNaN(instant) && !Number.isNaN(candidate))
    ) {
      newest = text;
      instant = candidate;
    }
  }
  return newest;
}

export function updateMetadata(db: StoreDatabase, table: string, rows: readonly MirrorRow[]): void {
  prepareOnce(
    db,
    `INSERT INTO _sync_metadata (table_name, last_sync_at, last_modified, row_count)
      VALUES (@table, datetime('now'), @newest, NULL)
      ON CONFLICT (table_name) DO UPDATE SET
        last_sync_at = excluded.last_sync_at,
        last_modified = COALESCE(excluded.last_modified, last_modified),
        row_count = NULL`,
  ).run({ table, newest: newestUpdate(rows) });
}

export function setSyncCursor(db: StoreDatabase, table: string, cursor: string): void {
  try {
    db.prepare(
      "INSERT OR REPLACE INTO _sync_cursors (table_name, cursor, updated_at) VALUES (?, ?, datetime('now'))",
    ).run(table, cursor);
  } catch (error) {
    logger.error('[SdkStorage] Failed to persist cursor:', error);
  }
}

export function getSyncCursor(db: StoreDatabase, table: string): string | null {
  const cursor = db.prepare('SELECT cursor FROM _sync_cursors WHERE table_name = ?').pluck();
  const text = cursor.get(table);
  return typeof text === 'string' ? text : null;
}

export function getAllSyncCursors(db: StoreDatabase): Map<string, string> {
  try {
    const rows = db.prepare<[], [string, string]>('SELECT table_name, cursor FROM _sync_cursors');
    return new Map(rows.raw().all());
  } catch (error) {
    logger.warn('[SdkStorage] Could not read the sync cursors:', error);
    return new Map();
  }
}

/** False when the cursor is still there: a transaction that relies on it must not go on. */
export function clearSyncCursor(db: StoreDatabase, table: string): boolean {
  try {
    db.prepare('DELETE FROM _sync_cursors WHERE table_name = ?').run(table);
    return true;
  } catch (error) {
    logger.error(`[SdkStorage] Failed to clear the cursor of ${table}:`, error);
    return false;
  }
}

export function clearSyncCursors(db: StoreDatabase): void {
  db.prepare('DELETE FROM _sync_cursors').run();
}

/** Queries a queue that may be missing or unreadable, in which case it returns nothing. */
function readQueue(what: string, read: () => void): void {
  try {
    read();
  } catch (error) {
    if (!isMissingTable(error)) logger.warn(`[SdkStorage] Could not read ${what}:`, error);
  }
}

/**
 * When each row of a table was last edited here without the server knowing: its queued changes and
 * its parked ones. The loser of a conflict is not a reason to keep the server's row out.
 */
export function getPendingChangeTimestamps(db: StoreDatabase, table: string): Map<string, string> {
  const times = new Map<string, string>();
  // A long queue is spread over the rows `<table>`, `<table>#2`, `<table>#3` and so on.
  readQueue('the pending changes', () => {
    const rows = prepareOnce<[{ table: string }], string>(
      db,
      `SELECT data FROM _pending_changes
          WHERE id = @table OR (id > @table || '#' AND id < @table || '$')`,
    )
      .pluck()
      .all({ table });
    for (const row of rows) {
      for (const [id, timestamp] of parsePendingTimestamps(row)) keepLatest(times, id, timestamp);
    }
  });
  readQueue('the parked changes', () => {
    const parked = prepareOnce<[string], [string, string]>(
      db,
      `SELECT json_extract(data, '$.row_id'), json_extract(data, '$.change.timestamp')
          FROM _unsent_changes
          WHERE json_extract(data, '$.table') = ? AND json_extract(data, '$.kind') IS NOT 'conflict'`,
    )
      .raw()
      .all(table);
    for (const [id, timestamp] of parked) keepLatest(times, id, timestamp);
  });
  return times;
}

/** How many changes wait per table, read from storage: a table's repository may not exist yet. */
export function getPendingOutboxCounts(db: StoreDatabase): Map<string, number> {
  const counts = new Map<string, number>();
  readQueue('the pending changes', () => {
    const rows = db
      .prepare<[], [string, string]>(
        'SELECT id, data FROM _pending_changes WHERE deleted_at IS NULL',
      )
      .raw()
      .all();
    for (const [id, data] of rows) {
      const count = countChangesInPendingRow(data);
      const [table = id] = id.split('#');
      if (count > 0) counts.set(table, (counts.get(table) ?? 0) + count);
    }
  });
  return counts;
}

const countChangesInPendingRow = (data: string): number => queuedChanges(data).length;

/** The keys of a table's rows whose latest state only this computer knows. */
export const unsentRowKeys = (db: StoreDatabase, table: string): readonly string[] => [
  ...getPendingChangeTimestamps(db, table).keys(),
];

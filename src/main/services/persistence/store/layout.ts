import { logger } from '@main/logger';
import { isTableName, tableNames } from '@shared/sdk/schema/tables';
import { CREATE_CLIENT_SUMMARIES } from './client-summaries';
import type { StoreDatabase } from './connection';
import { indexesOf, type MirrorIndex } from './expression-indexes';
import { prepareOnce } from './prepared-statements';
import { ensureSchemaObject } from './schema-objects';

export const SDK_DB_FILE_NAME = 'quorvandel.db';

/** The two rules for names that are written into a statement's text. */
export const isSafeTableName = (name: string): boolean =>
  /^[a-zA-Z_][a-zA-Z0-9_]{0,63}$/.test(name);
export const isFieldName = (name: string): boolean => /^[a-zA-Z_][a-zA-Z0-9_]*$/.test(name);

/** A table name for a statement's text; any other text is refused. */
export function quoteTable(name: string): string {
  if (!isSafeTableName(name)) throw new Error(`Invalid table name: ${name}`);
  return `"${name}"`;
}

export function hasTable(db: StoreDatabase, name: string): boolean {
  // Every write of a queue asks. `sqlite_master` would be read from its first to its last entry.
  return prepareOnce(db, 'SELECT 1 FROM pragma_table_info(?)').get(name) !== undefined;
}

export function createBookkeepingTables(db: StoreDatabase): void {
  db.exec(`
    CREATE TABLE IF NOT EXISTS _sync_metadata (
      table_name TEXT PRIMARY KEY,
      last_sync_at TEXT,
      last_modified TEXT,
      row_count INTEGER DEFAULT 0
    );
    CREATE TABLE IF NOT EXISTS _sync_cursors (
      table_name TEXT PRIMARY KEY,
      cursor TEXT NOT NULL,
      updated_at TEXT DEFAULT (datetime('now'))
    );`);
  createOwnerTable(db);
  db.exec(CREATE_CLIENT_SUMMARIES);
}

export function createOwnerTable(db: StoreDatabase): void {
  db.exec(`CREATE TABLE IF NOT EXISTS _mirror_owner (
    id INTEGER PRIMARY KEY CHECK (id = 0),
    user_id TEXT NOT NULL
  )`);
}

/** Every mirrored table has the same columns. */
const createTableSql = (table: string): string => `
  CREATE TABLE IF NOT EXISTS ${quoteTable(table)} (
    id TEXT PRIMARY KEY,
    data TEXT NOT NULL,
    updated_at TEXT,
    deleted_at TEXT,
    _indexed_at TEXT DEFAULT (datetime('now'))
  );`;

/** Gives the database the catalogued tables, with exactly the indexes of this release. */
export function ensureCatalogueTables(
  db: StoreDatabase,
  tables: readonly string[] = tableNames,
): void {
  db.transaction(() => {
    db.exec(tables.map(createTableSql).join(''));
    ensureExpressionIndexes(db, ...tables);
  })();
}

/** Creates a table that the catalogue doesn't list, such as a local queue, when it is missing. */
export function createMirrorTable(db: StoreDatabase, table: string): void {
  if (isTableName(table) || hasTable(db, table)) return;
  const sql = createTableSql(table);
  db.transaction(() => {
    db.exec(sql);
    ensureExpressionIndexes(db, table);
  })();
  logger.info(`[SdkStorage] Created table: ${table}`);
}

interface StoredIndex {
  readonly name: string;
  readonly tbl_name: string;
  readonly sql: string | null;
  readonly stat: string | null;
}

/** Creates, rebuilds and drops indexes until existing tables have what `indexesOf` lists. */
export function ensureExpressionIndexes(db: StoreDatabase, ...tables: string[]): void {
  if (!hasTable(db, 'sqlite_stat1')) db.exec('ANALYZE _sync_metadata');
  const stored = db
    .prepare<[], StoredIndex>(
      `SELECT name, tbl_name, sql, stat FROM sqlite_master LEFT JOIN sqlite_stat1 ON idx = name
       WHERE type = 'index'`,
    )
    .all();
  const changed = tables.filter((table) => {
    const wanted = indexesOf(table);
    // Indexes under other names belong to the module that created them.
    const own = stored.filter(
      ({ name, tbl_name }) => tbl_name === table && name.startsWith(`idx_${table}_`),
    );
    for (const { name } of own) {
      if (!wanted.some((index) => index.name === name)) db.exec(`DROP INDEX "${name}"`);
    }
    const outdated = wanted.filter(
      ({ sql, statistics = null }) =>
        !own.some((index) => index.sql === sql && index.stat === statistics),
    );
    for (const index of outdated) createIndex(db, index);
    return outdated.length > 0;
  });
  // Nearly every start finds all as it should be, and has nothing to write to the disk.
  if (changed.length > 0) writeStatistics(db, changed);
}

/** A missing index only makes queries slow, so it doesn't keep the mirror from opening. */
function createIndex(db: StoreDatabase, { name, sql }: MirrorIndex): void {
  try {
    ensureSchemaObject(db, 'index', name, sql);
  } catch (error) {
    logger.error(`[SdkStorage] Failed to create expression index ${name}:`, error);
  }
}

function writeStatistics(db: StoreDatabase, tables: readonly string[]): void {
  const forget = db.prepare('DELETE FROM sqlite_stat1 WHERE tbl = ?');
  const write = db.prepare('INSERT INTO sqlite_stat1 (tbl, idx, stat) VALUES (?, ?, ?)');
  for (const table of tables) {
    forget.run(table);
    for (const { name, statistics } of indexesOf(table)) {
      if (statistics) write.run(table, name, statistics);
    }
  }
  // Makes the planner reload them.
  db.exec('ANALYZE sqlite_schema');
}

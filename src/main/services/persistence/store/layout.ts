import { logger } from '@main/logger';
import type { StoreDatabase } from './connection';
import {
  AGGREGATE_JOIN_INDEXES,
  EXPRESSION_INDEX_COLUMN_PREFIXES,
  EXPRESSION_INDEX_PREDICATES,
  EXPRESSION_INDEXES,
  expressionIndexName,
} from './expression-indexes';

export const SDK_DB_FILE_NAME = 'quorvandel.db';

/** The two rules for names that are written into a statement's text. */
export const isTableName = (name: string): boolean => /^[a-zA-Z_][a-zA-Z0-9_]{0,63}$/.test(name);
export const isFieldName = (name: string): boolean => /^[a-zA-Z_][a-zA-Z0-9_]*$/.test(name);

/** A table name for a statement's text; any other text is refused. */
export function quoteTable(name: string): string {
  if (!isTableName(name)) throw new Error(`Invalid table name: ${name}`);
  return `"${name}"`;
}

export function hasTable(db: StoreDatabase, name: string): boolean {
  const found = db.prepare("SELECT 1 FROM sqlite_master WHERE type = 'table' AND name = ?");
  return found.get(name) !== undefined;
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
}

export function createOwnerTable(db: StoreDatabase): void {
  db.exec(`CREATE TABLE IF NOT EXISTS _mirror_owner (
    id INTEGER PRIMARY KEY CHECK (id = 0),
    user_id TEXT NOT NULL
  )`);
}

/** Creates a mirrored table when it is missing; every one has the same columns. */
export function createMirrorTable(db: StoreDatabase, table: string): void {
  const name = quoteTable(table);
  if (hasTable(db, table)) return;
  db.transaction(() => {
    db.exec(`
      CREATE TABLE ${name} (
        id TEXT PRIMARY KEY,
        data TEXT NOT NULL,
        updated_at TEXT,
        deleted_at TEXT,
        _indexed_at TEXT DEFAULT (datetime('now'))
      );
      CREATE INDEX IF NOT EXISTS "idx_${table}_updated_at" ON ${name} (updated_at);
      CREATE INDEX IF NOT EXISTS "idx_${table}_deleted_at" ON ${name} (deleted_at);`);
    ensureExpressionIndexes(db, table);
  })();
  logger.info(`[SdkStorage] Created table: ${table}`);
}

/** Creates the curated indexes of a table whose name has been checked; safe to repeat. */
export function ensureExpressionIndexes(db: StoreDatabase, table: string): void {
  for (const fields of EXPRESSION_INDEXES[table] ?? []) {
    if (fields.every(isFieldName)) ensureExpressionIndex(db, table, fields);
  }
  const aggregate = AGGREGATE_JOIN_INDEXES[table];
  if (aggregate) db.exec(aggregate);
  describeSelectivity(db, table);
}

function ensureExpressionIndex(db: StoreDatabase, table: string, fields: readonly string[]): void {
  const name = expressionIndexName(table, fields);
  const prefix = EXPRESSION_INDEX_COLUMN_PREFIXES[name];
  const predicate = EXPRESSION_INDEX_PREDICATES[name];
  const columns = fields.map((field) => `json_extract(data, '$.${field}')`);
  if (prefix) columns.unshift(prefix);
  try {
    db.exec(
      `CREATE INDEX IF NOT EXISTS "${name}" ON "${table}" (${columns.join(', ')})${
        predicate ? ` WHERE ${predicate}` : ''
      }`,
    );
  } catch (error) {
    logger.error(`[SdkStorage] Failed to create expression index ${name}:`, error);
  }
}

/**
 * Tells the engine that "not deleted" selects nearly every row. Without it the engine takes the
 * index on `deleted_at` for as good as one on a client, and walks the whole table through it.
 */
function describeSelectivity(db: StoreDatabase, table: string): void {
  if (!hasTable(db, 'sqlite_stat1')) db.exec('ANALYZE _sync_metadata');
  const index = `idx_${table}_deleted_at`;
  db.prepare('DELETE FROM sqlite_stat1 WHERE tbl = ? AND idx = ?').run(table, index);
  db.prepare('INSERT INTO sqlite_stat1 (tbl, idx, stat) VALUES (?, ?, ?)').run(
    table,
    index,
    '1000000 1000000',
  );
  db.exec('ANALYZE sqlite_schema');
}

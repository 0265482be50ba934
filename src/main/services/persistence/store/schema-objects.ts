import type { StoreDatabase } from './connection';

/**
 * Creates an index or a view, replacing one of that name whose definition differs. Both derive from
 * the tables, so a changed definition needs no migration. `sql` must read as SQLite stores it:
 * beginning with `CREATE`, without `IF NOT EXISTS`.
 */
export function ensureSchemaObject(
  db: StoreDatabase,
  type: 'index' | 'view',
  name: string,
  sql: string,
): void {
  const stored = db.prepare('SELECT sql FROM sqlite_master WHERE name = ?').pluck().get(name);
  if (stored === sql) return;
  db.transaction(() => db.exec(`DROP ${type} IF EXISTS "${name}"; ${sql}`))();
}

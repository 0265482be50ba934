import Database from 'better-sqlite3-multiple-ciphers';
import type { StoreDatabase } from '../store/connection';
import { registerSqlFunctions } from './sql-functions';

/** The key goes inside a quoted string of the `key` pragma, so nothing else may appear in it. */
export function assertDatabaseKey(key: string): void {
  if (!/^(raw:)?[A-Za-z0-9]+$/.test(key))
    throw new Error('Encryption key contains invalid characters');
}

/**
 * In kilobytes. Rows of a first download arrive in any order, and each touches pages all over the
 * indexes of a large table. Screens need far less, and a cache that grows past 4,096 pages is
 * reorganised by the engine in one step, which takes longer than the main loop may be blocked.
 */
const PAGE_CACHE = { downloading: 65_536, reading: 16_000 };

export type PageCacheUse = keyof typeof PAGE_CACHE;

export const resizePageCache = (db: StoreDatabase, use: PageCacheUse) =>
  db.pragma(`cache_size = -${PAGE_CACHE[use]}`);

/**
 * Opens the encrypted file with its passphrase or its derived key. The functions come first: an
 * index of `metric_entries` calls one of them, and without it no row of that table could be written
 * or checked.
 */
export function openConnection(path: string, key: string): StoreDatabase {
  assertDatabaseKey(key);
  const db = new Database(path);
  try {
    registerSqlFunctions(db);
    db.pragma(`key = '${key}'`);
    db.pragma('journal_mode = WAL');
    // A log that exists already would otherwise be flushed now and then only, and a power cut
    // would take edits that were reported as saved.
    db.pragma('synchronous = FULL');
    resizePageCache(db, 'reading');
    db.pragma('foreign_keys = ON');
    db.pragma('busy_timeout = 5000');
    // Large sorts would otherwise spill rows, unencrypted, into files of the system's temporary folder.
    db.pragma('temp_store = MEMORY');
    return db;
  } catch (error) {
    db.close();
    throw error;
  }
}

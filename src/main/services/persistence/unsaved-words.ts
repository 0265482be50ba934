/*
 * Keeps named texts for each account in a table of the outbox database. Reading, writing and
 * forgetting all reach it through `openTable`, which creates the table when it is absent, so none
 * of them depends on another having run. They do need an open database, and throw without one.
 */
import {
  type LostWords,
  type StoredPageItem,
  UNSAVED_WORDS,
} from '@shared/bridge/members/page-storage';
import { sdkOutboxDb } from './outbox-db';
import type { StoreDatabase } from './store/connection';
import { UNSAVED_WORDS_TABLE } from './store/wipe';

/** Unlike the pages' other items, these outlive their session: each has its owner. */
function openTable(): StoreDatabase {
  const db = sdkOutboxDb();
  if (!db) throw new Error('Storage not initialized');
  db.exec(`CREATE TABLE IF NOT EXISTS ${UNSAVED_WORDS_TABLE} (
    account TEXT NOT NULL, name TEXT NOT NULL, value TEXT NOT NULL, PRIMARY KEY (account, name))`);
  return db;
}

/**
 * Oldest first. `REPLACE` deletes the old row and inserts a new one, so a rewritten item moves to
 * the end.
 */
export function readUnsavedWords(account: string): Record<string, string> {
  const items = openTable().prepare<[string], [string, string]>(
    `SELECT name, value FROM ${UNSAVED_WORDS_TABLE} WHERE account = ? ORDER BY rowid`,
  );
  return Object.fromEntries(items.raw().all(account));
}

export function writeUnsavedWords({ account, name, value }: StoredPageItem): void {
  const db = openTable();
  const sql =
    value === null
      ? `DELETE FROM ${UNSAVED_WORDS_TABLE} WHERE account = ? AND name = ?`
      : `REPLACE INTO ${UNSAVED_WORDS_TABLE} VALUES (?, ?, ?)`;
  // A null value means removal. That statement has two placeholders instead of three, so the value
  // must be left out of the arguments.
  db.prepare(sql).run(account, name, ...(value === null ? [] : [value]));
}

/** What the account's user was typing when the session ended. */
export function keepUnsavedWords(account: string, texts: LostWords): void {
  for (const [text, whose] of Object.entries(texts)) {
    writeUnsavedWords({ account, name: `${UNSAVED_WORDS}${text}`, value: whose });
  }
}

/** For an account that its user has deleted. */
export const forgetUnsavedWords = (account: string): void =>
  void openTable().prepare(`DELETE FROM ${UNSAVED_WORDS_TABLE} WHERE account = ?`).run(account);

import type { StoredPageItem } from '@shared/bridge/members/page-storage';
import { asArray, asRecord, isText, parseJson } from '@shared/core/guards';
import { annotationItemName } from '@shared/media/video-annotation';
import { sdkOutboxDb } from './outbox-db';
import { sdkStorage } from './sdk-storage';
import type { StoreDatabase } from './store/connection';

/** The table goes with the rest of the mirror when the account leaves. */
function openTable(): StoreDatabase {
  const db = sdkOutboxDb();
  if (!db) throw new Error('Storage not initialized');
  db.exec('CREATE TABLE IF NOT EXISTS _page_items (name TEXT PRIMARY KEY, value TEXT NOT NULL)');
  return db;
}

export const readPageItems = (): Record<string, string> =>
  Object.fromEntries(
    openTable().prepare<[], [string, string]>('SELECT name, value FROM _page_items').raw().all(),
  );

/** Without waiting for the disk: a power cut may cost the last layout, but dragging stays smooth. */
export function writePageItem({ name, value }: Pick<StoredPageItem, 'name' | 'value'>): void {
  const db = openTable();
  db.pragma('synchronous = NORMAL');
  try {
    if (value === null) db.prepare('DELETE FROM _page_items WHERE name = ?').run(name);
    else db.prepare('REPLACE INTO _page_items (name, value) VALUES (?, ?)').run(name, value);
  } finally {
    db.pragma('synchronous = FULL');
  }
}

const KEPT_SOURCE = 'page_items';

function holdsUnsent(text: string): boolean {
  const { outbox, rejected } = asRecord(parseJson(text));
  return asArray(outbox).length + asArray(rejected).length > 0;
}

/** Puts aside the comments on videos that the server doesn't have yet. */
export function keepUnsentPageItems(owner: string): void {
  const own = annotationItemName(owner, '');
  const unsent = Object.entries(readPageItems()).filter(
    ([name, value]) => name.startsWith(own) && holdsUnsent(value),
  );
  const rows = unsent.map(([id, value]) => ({ id, value }));
  sdkStorage.keepRowsFor(owner, KEPT_SOURCE, rows);
}

/** Returns what was put aside for this account to its pages, which send it. */
export function restorePageItems(owner: string): void {
  const kept = sdkStorage.takeKeptOutbox(owner).rows.filter(({ source }) => source === KEPT_SOURCE);
  const present = readPageItems();
  for (const { row } of kept)
    if (isText(row.id) && isText(row.value) && !(row.id in present))
      writePageItem({ name: row.id, value: row.value });
  sdkStorage.releaseKeptRows(kept);
}

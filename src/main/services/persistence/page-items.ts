import type { StoredPageItem } from '@shared/bridge/members/page-storage';
import { isAnnotationItem } from '@shared/media/video-annotation';
import { sdkOutboxDb } from './outbox-db';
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

/**
 * A power cut may cost the last layout, so that dragging needn't wait for the disk, but never a
 * comment that is still to be sent.
 */
export function writePageItem({ name, value }: Pick<StoredPageItem, 'name' | 'value'>): void {
  const db = openTable();
  if (!isAnnotationItem(name)) db.pragma('synchronous = NORMAL');
  try {
    if (value === null) db.prepare('DELETE FROM _page_items WHERE name = ?').run(name);
    else db.prepare('REPLACE INTO _page_items (name, value) VALUES (?, ?)').run(name, value);
  } finally {
    db.pragma('synchronous = FULL');
  }
}

import {
  type LostWords,
  type StoredPageItem,
  TYPED_WORDS,
  UNSAVED_WORDS,
} from '@shared/bridge/members/page-storage';
import { asArray, asRecord, parseJson } from '@shared/core/guards';
import { isAnnotationItem } from '@shared/media/video-annotation';
import type { StoreDatabase } from './connection';
import { KEPT_FOR_MS } from './kept-outbox';

export const PAGE_ITEMS_TABLE = '_account_page_items';

/** Comments on videos that the server doesn't have yet, and what was being typed as a window ended. */
function isUnsent(name: string, value: string): boolean {
  if (!isAnnotationItem(name)) return name.startsWith(TYPED_WORDS);
  const { outbox, rejected } = asRecord(parseJson(value));
  return asArray(outbox).length + asArray(rejected).length > 0;
}

/** What pages remember for each account. */
export class PageItems {
  constructor(private readonly db: StoreDatabase) {
    db.exec(`CREATE TABLE IF NOT EXISTS ${PAGE_ITEMS_TABLE} (
      account TEXT NOT NULL, name TEXT NOT NULL, value TEXT NOT NULL, written_at INTEGER NOT NULL,
      PRIMARY KEY (account, name))`);
  }

  read(account: string): Record<string, string> {
    const items = this.db.prepare<[string], [string, string]>(
      `SELECT name, value FROM ${PAGE_ITEMS_TABLE} WHERE account = ? ORDER BY rowid`,
    );
    return Object.fromEntries(items.raw().all(account));
  }

  /**
   * A power cut may cost the last layout, so that dragging needn't wait for the disk, but never words
   * that are nowhere else.
   */
  write(item: StoredPageItem): void {
    if (isAnnotationItem(item.name) || item.name.startsWith(UNSAVED_WORDS)) {
      this.store(item);
      return;
    }
    this.db.pragma('synchronous = NORMAL');
    try {
      this.store(item);
    } finally {
      this.db.pragma('synchronous = FULL');
    }
  }

  /**
   * What the account's user was typing when the session ended, or had written in vain. Words that
   * wait already keep their reason. May be called within a transaction.
   */
  keepWords(account: string, texts: LostWords): void {
    const waiting = this.read(account);
    for (const [text, value] of Object.entries(texts)) {
      const name = `${UNSAVED_WORDS}${text}`;
      if (!(name in waiting)) this.store({ account, name, value });
    }
  }

  /**
   * Leaves what waits for the account's next session: words that nothing could save and, unless its
   * user has agreed to lose it, whatever is unsent. Others' waits as long as their unsent edits.
   */
  endSession(account: string, keepsUnsent: boolean): void {
    for (const [name, value] of Object.entries(this.read(account))) {
      const waits = name.startsWith(UNSAVED_WORDS) || (keepsUnsent && isUnsent(name, value));
      if (!waits) this.remove(account, name);
    }
    this.db
      .prepare(`DELETE FROM ${PAGE_ITEMS_TABLE} WHERE account <> ? AND written_at < ?`)
      .run(account, Date.now() - KEPT_FOR_MS);
  }

  /** For an account that its user has deleted. */
  forget(account: string): void {
    this.db.prepare(`DELETE FROM ${PAGE_ITEMS_TABLE} WHERE account = ?`).run(account);
  }

  private store({ account, name, value }: StoredPageItem): void {
    if (value === null) this.remove(account, name);
    else
      this.db
        .prepare(`REPLACE INTO ${PAGE_ITEMS_TABLE} VALUES (?, ?, ?, ?)`)
        .run(account, name, value, Date.now());
  }

  private remove(account: string, name: string): void {
    this.db
      .prepare(`DELETE FROM ${PAGE_ITEMS_TABLE} WHERE account = ? AND name = ?`)
      .run(account, name);
  }
}

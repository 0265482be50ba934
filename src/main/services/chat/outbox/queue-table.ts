import { logger } from '../../../logger';
import type { StoreDatabase } from '../../persistence/sdk-storage';
import { type QueueRow, queueRowSchema } from './queue-row';

const COLUMNS = Object.keys(queueRowSchema.shape);
const SELECT = `SELECT ${COLUMNS} FROM offline_queue`;
const INTO = `INTO offline_queue (${COLUMNS}) VALUES (${COLUMNS.map((name) => `@${name}`)})`;
const OLDEST_FIRST = 'ORDER BY timestamp, rowid';

/** Files of earlier releases lack these. */
const LATER_COLUMNS = {
  op: "TEXT NOT NULL DEFAULT 'send'",
  reply_to_id: 'TEXT',
  mentioned_user_ids: 'TEXT',
  waveform: 'TEXT',
  payload: 'TEXT',
};

function ensureLayout(db: StoreDatabase): void {
  db.exec(`
    CREATE TABLE IF NOT EXISTS offline_queue (
      id TEXT PRIMARY KEY,
      conversation_id TEXT NOT NULL,
      content TEXT NOT NULL,
      temp_id TEXT NOT NULL UNIQUE,
      timestamp INTEGER NOT NULL,
      retry_count INTEGER DEFAULT 0,
      created_at TEXT DEFAULT (datetime('now'))
    );
    CREATE INDEX IF NOT EXISTS idx_offline_queue_timestamp ON offline_queue (timestamp ASC);
    CREATE TABLE IF NOT EXISTS queue_owner (id INTEGER PRIMARY KEY CHECK (id = 0), user_id TEXT NOT NULL)`);
  const present = db.prepare("SELECT name FROM pragma_table_info('offline_queue')").pluck().all();
  for (const [name, declaration] of Object.entries(LATER_COLUMNS)) {
    if (!present.includes(name))
      db.exec(`ALTER TABLE offline_queue ADD COLUMN ${name} ${declaration}`);
  }
}

/**
 * A session that is refused at start-up has no sign-out, so its rows can still be here. Returns
 * whether the file is a new one.
 */
function bindOwner(db: StoreDatabase, owner: string): boolean {
  const previous = db.prepare('SELECT user_id FROM queue_owner').pluck().get();
  if (previous === owner) return false;
  if (previous !== undefined) {
    const { changes } = db.prepare('DELETE FROM offline_queue').run();
    logger.warn(`[OfflineQueue] Discarded ${changes} queued operation(s) of another account`);
  }
  db.prepare('INSERT OR REPLACE INTO queue_owner VALUES (0, ?)').run(owner);
  return previous === undefined;
}

/** The outbox's statements. Takes over the connection. */
export class QueueTable {
  readonly #db: StoreDatabase;
  /** Also when a damaged file was set aside with all that waited in it. */
  readonly isNew: boolean;

  constructor(db: StoreDatabase, owner: string | null) {
    this.#db = db;
    try {
      this.isNew = this.together(() => {
        ensureLayout(db);
        return owner !== null && bindOwner(db, owner);
      });
    } catch (error) {
      db.close();
      throw error;
    }
  }

  together<T>(work: () => T): T {
    return this.#db.transaction(work)();
  }

  count(): number {
    return Number(this.#db.prepare('SELECT COUNT(*) FROM offline_queue').pluck().get());
  }

  all(): QueueRow[] {
    return this.#select(OLDEST_FIRST);
  }

  byKey(tempId: string): QueueRow | undefined {
    return this.#select('WHERE temp_id = ?', tempId)[0];
  }

  /** The row as the last in line, also when the clock has been set back since the one before it. */
  atEnd(row: QueueRow): QueueRow {
    const newest = this.#db.prepare('SELECT MAX(timestamp) FROM offline_queue').pluck().get();
    return { ...row, timestamp: Math.max(row.timestamp, Number(newest ?? 0)) };
  }

  /** Throws when the id or the key is queued already. */
  insert(row: QueueRow): void {
    this.#db.prepare(`INSERT ${INTO}`).run(row);
  }

  insertUnlessQueued(row: QueueRow): boolean {
    return this.#db.prepare(`INSERT OR IGNORE ${INTO}`).run(row).changes > 0;
  }

  /** The new row has its own id, so a replay of the old one that is under way can't remove it. */
  replace(row: QueueRow): void {
    this.#db.prepare(`INSERT OR REPLACE ${INTO}`).run(row);
  }

  /** A message that still waits leaves as it reads after its edit. */
  amendSend(id: string, content: string, mentioned: string | null): void {
    this.#db
      .prepare(
        "UPDATE offline_queue SET content = ?, mentioned_user_ids = ? WHERE id = ? AND op = 'send'",
      )
      .run(content, mentioned, id);
  }

  setPayload(id: string, payload: object): void {
    this.#db
      .prepare('UPDATE offline_queue SET payload = ? WHERE id = ?')
      .run(JSON.stringify(payload), id);
  }

  countRetry(id: string): void {
    this.#db.prepare('UPDATE offline_queue SET retry_count = retry_count + 1 WHERE id = ?').run(id);
  }

  delete(id: string): boolean {
    return this.#db.prepare('DELETE FROM offline_queue WHERE id = ?').run(id).changes > 0;
  }

  clear(): number {
    return this.#db.prepare('DELETE FROM offline_queue').run().changes;
  }

  close(): void {
    this.#db.close();
  }

  #select(clause: string, ...values: string[]): QueueRow[] {
    return queueRowSchema.array().parse(this.#db.prepare(`${SELECT} ${clause}`).all(...values));
  }
}

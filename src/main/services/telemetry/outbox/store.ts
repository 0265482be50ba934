/*
 * Stores queued events as rows of one SQLite table, oldest first within a kind. `ready` waits for
 * the database; the other methods do not, and without one they write nothing and report 0 or no
 * rows. Their statements run through #guarded, which fetches the database each time, creates the
 * table if needed and, when the table has vanished, recreates it and runs the work once more.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { failureText } from '@shared/core/failure-text';
import { logger } from '../../../logger';
import { sdkOutboxDb } from '../../persistence/outbox-db';
import type { StoreDatabase } from '../../persistence/store/connection';

/**
 * Twenty attempts have 19 pauses of 250 ms between them, so the wait ends after about 4.75 s.
 */
const READY_ATTEMPTS = 20;
const READY_DELAY_MS = 250;
const MAX_ERROR_LENGTH = 500;

const TABLE = `CREATE TABLE IF NOT EXISTS _event_outbox (
    id TEXT PRIMARY KEY,
    kind TEXT NOT NULL,
    payload TEXT NOT NULL,
    queued_at INTEGER NOT NULL,
    attempts INTEGER NOT NULL DEFAULT 0,
    last_error TEXT,
    batch_key TEXT
  );
  CREATE INDEX IF NOT EXISTS idx_event_outbox_order ON _event_outbox (kind, queued_at)`;

/**
 * Shared by `take` and `trim`, so that trimming deletes just the rows that would have been taken
 * first. The rowid settles ties between rows queued in the same millisecond.
 */
const OLDEST = 'FROM _event_outbox WHERE kind = ? ORDER BY queued_at, rowid LIMIT ?';
/**
 * The ids travel as one JSON array in a single parameter, so SQLite's limit on the number of
 * parameters does not apply to them.
 */
const WITH_IDS = 'WHERE id IN (SELECT value FROM json_each(?))';

export interface NewRow {
  readonly id: string;
  readonly kind: string;
  /** JSON text. */
  readonly payload: string;
  readonly queuedAt: number;
}

export interface OutboxRow extends Omit<NewRow, 'queuedAt'> {
  readonly queued_at: number;
  readonly attempts: number;
  readonly last_error: string | null;
  /** The idempotency key under which the server may already have seen the row. */
  readonly batch_key: string | null;
}

/** The durable queue of all telemetry. It is stored in the mirror's file and is wiped with it. */
export class SqliteEventOutboxStore {
  /**
   * Stays true when the table is wiped from outside; #guarded notices that at the next statement
   * and resets it.
   */
  #tableReady = false;

  constructor(private readonly database: () => StoreDatabase | null) {}

  /** Waits a few seconds for the database to open. */
  async ready(): Promise<boolean> {
    for (let attempt = 1; !this.#tableReady; attempt++) {
      const db = this.database();
      // A table that cannot be created ends the wait at once with false; only a missing database
      // is waited for.
      if (db) return this.#createTable(db);
      if (attempt === READY_ATTEMPTS) return false;
      // `ref: false` lets the process exit during the wait.
      await wait(READY_DELAY_MS, undefined, { ref: false });
    }
    return true;
  }

  /** One transaction: every commit empties the mirror's read caches. */
  insert(rows: readonly NewRow[]): number {
    if (rows.length === 0) return 0;
    const written = this.#guarded('insert', (db) => {
      // A row whose id is already present is replaced whole: its attempts return to 0 and its
      // error and batch key to null.
      const insert = db.prepare(
        'INSERT OR REPLACE INTO _event_outbox (id, kind, payload, queued_at) VALUES (?, ?, ?, ?)',
      );
      db.transaction(() => {
        for (const { id, kind, payload, queuedAt } of rows) insert.run(id, kind, payload, queuedAt);
      })();
      // Reached only after the commit, so callers see all rows or 0, never a part. Errors other
      // than a missing table are thrown.
      return rows.length;
    });
    return written ?? 0;
  }

  /** The oldest rows. They stay until they are removed. */
  take(kind: string, limit: number): readonly OutboxRow[] {
    const select = (db: StoreDatabase) =>
      db.prepare<[string, number], OutboxRow>(`SELECT * ${OLDEST}`).all(kind, limit);
    return this.#guarded('take', select) ?? [];
  }

  remove(ids: readonly string[]): void {
    this.#change('remove', 'DELETE FROM _event_outbox', ids);
  }

  seal(ids: readonly string[], batchKey: string): void {
    this.#change('seal', 'UPDATE _event_outbox SET batch_key = ?', ids, batchKey);
  }

  recordFailure(ids: readonly string[], error: string): void {
    const sql = 'UPDATE _event_outbox SET attempts = attempts + 1, last_error = ?';
    this.#change('recordFailure', sql, ids, error.slice(0, MAX_ERROR_LENGTH));
  }

  count(kind: string): number {
    const sql = 'SELECT count(*) FROM _event_outbox WHERE kind = ?';
    return this.#guarded('count', (db) => Number(db.prepare(sql).pluck().get(kind))) ?? 0;
  }

  /** Deletes the oldest rows beyond `cap`, and returns how many those were. */
  trim(kind: string, cap: number): number {
    // A cap of 0 empties the kind, which is how a queue is cleared. With 255 rows and a cap of
    // 250, the surplus is the 5 oldest.
    const surplus = this.count(kind) - cap;
    if (surplus <= 0) return 0;
    const sql = `DELETE FROM _event_outbox WHERE rowid IN (SELECT rowid ${OLDEST})`;
    this.#guarded('trim', (db) => db.prepare(sql).run(kind, surplus));
    return surplus;
  }

  #change(label: string, sql: string, ids: readonly string[], ...values: string[]): void {
    if (ids.length === 0) return;
    this.#guarded(label, (db) =>
      db.prepare(`${sql} ${WITH_IDS}`).run(...values, JSON.stringify(ids)),
    );
  }

  #guarded<T>(label: string, work: (db: StoreDatabase) => T): T | undefined {
    const db = this.database();
    if (!db || !(this.#tableReady || this.#createTable(db))) return undefined;
    try {
      return work(db);
    } catch (error) {
      // Other errors go to the caller, because a new table would not cure them.
      if (!/no such table/i.test(failureText(error))) throw error;
      logger.warn(`[event-outbox] ${label}: outbox table missing, recreating`);
      this.#tableReady = false;
      // The second run is not guarded, so a further error reaches the caller and cannot start a
      // loop. In the new, empty table a repeated insert writes its rows, while a repeated removal
      // matches none.
      return this.#createTable(db) ? work(db) : undefined;
    }
  }

  #createTable(db: StoreDatabase): boolean {
    try {
      db.exec(TABLE);
      // Set only after the statements succeeded. After a failure it stays false, so the next
      // operation tries again.
      this.#tableReady = true;
    } catch (error) {
      logger.error('[event-outbox] could not create the outbox table:', error);
    }
    return this.#tableReady;
  }
}

/**
 * Can be made before the database is open, since the handle is fetched at each use.
 */
export const activeStore = new SqliteEventOutboxStore(sdkOutboxDb);

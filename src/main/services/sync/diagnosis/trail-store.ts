/*
 * Keeps diagnostic events and small key-value notes in two SQLite tables of the mirror's database.
 * Events enter through add, which trims in the same transaction, are read back oldest first, and
 * are flagged by markSent, so that a read with unsentOnly skips them. Reads, counts and the flag
 * are limited to one actor, whereas the notes and the bounds are shared by all actors. A wipe
 * takes the tables away, so isIntactIn has to be asked before an instance is used again; a new
 * instance recreates them.
 */
import { randomUUID } from 'node:crypto';
import { DAY_MS } from '@shared/days/civil-day';
import type { DiagnosticEvent } from '@shared/mirror/sync-diagnosis';
import { sdkStorage } from '../../persistence/sdk-storage';
import type { StoreDatabase } from '../../persistence/store/connection';
import { hasTable } from '../../persistence/store/layout';

const EVENTS = '_sync_diagnostic_events';
const META = '_sync_diagnostic_meta';
const MAX_AGE_MS = 7 * DAY_MS;
const MAX_EVENTS = 2_000;
const MAX_BYTES = 1024 * 1024;
const DROPPED_WHEN_FULL = 100;

/**
 * One actor's part of the trail's two tables, which are stored in the mirror's file and are deleted
 * with it.
 */
export class TrailStore {
  /**
   * The scope revision at which both tables were last seen to exist.
   */
  #checkedScope: unknown;

  constructor(
    private readonly db: StoreDatabase,
    private readonly actor: string,
  ) {
    db.exec(`CREATE TABLE IF NOT EXISTS ${EVENTS} (
        event_id TEXT PRIMARY KEY,
        actor TEXT NOT NULL,
        at INTEGER NOT NULL,
        payload TEXT NOT NULL,
        sent INTEGER NOT NULL DEFAULT 0
      );
      CREATE INDEX IF NOT EXISTS idx_diagnosis_actor_time ON ${EVENTS} (actor, at);
      CREATE TABLE IF NOT EXISTS ${META} (key TEXT PRIMARY KEY, value TEXT NOT NULL)`);
  }

  /** False once the mirror was wiped or replaced. Called at every save, so it has to be cheap. */
  isIntactIn(db: StoreDatabase): boolean {
    if (db !== this.db) return false;
    const scope = sdkStorage.getAnalyticsScopeRevision();
    // The schema is queried only after the revision has moved.
    if (scope === this.#checkedScope) return true;
    if (!hasTable(db, EVENTS) || !hasTable(db, META)) return false;
    this.#checkedScope = scope;
    return true;
  }

  /** Stores the events, then applies the bounds. Returns how many of the actor's those cost. */
  add(events: readonly DiagnosticEvent[]): number {
    // An event_id that is stored already keeps its old row and its sent flag.
    const insert = this.db.prepare(
      `INSERT OR IGNORE INTO ${EVENTS} (event_id, actor, at, payload) VALUES (?, ?, ?, ?)`,
    );
    return this.db.transaction(() => {
      for (const event of events)
        insert.run(
          event.event_id,
          this.actor,
          Date.parse(event.recorded_at),
          JSON.stringify(event),
        );
      // Counted after the inserts, so ignored duplicates are no loss. With 1,990 of this actor's
      // events stored and 30 new ones, 2,020 are cut to 2,000 and 20 is returned.
      const before = this.#count();
      this.#trim();
      return before - this.#count();
    })();
  }

  /** Oldest first. */
  events({ unsentOnly = false, limit = MAX_EVENTS } = {}): DiagnosticEvent[] {
    // Events of the same millisecond keep the order of their insertion through _rowid_.
    return this.db
      .prepare<[string, number], string>(
        `SELECT payload FROM ${EVENTS} WHERE actor = ? ${unsentOnly ? 'AND sent = 0' : ''}
          ORDER BY at, _rowid_ LIMIT ?`,
      )
      .pluck()
      .all(this.actor, limit)
      .map((payload) => JSON.parse(payload));
  }

  /**
   * The ids travel as one JSON array, so their number isn't bound by SQLite's limit on parameters.
   */
  markSent(events: readonly DiagnosticEvent[]): void {
    this.db
      .prepare(
        `UPDATE ${EVENTS} SET sent = 1
          WHERE actor = ? AND event_id IN (SELECT value FROM json_each(?))`,
      )
      .run(this.actor, JSON.stringify(events.map(({ event_id }) => event_id)));
  }

  meta(key: string): string | undefined {
    const select = this.db.prepare<[string], string>(`SELECT value FROM ${META} WHERE key = ?`);
    return select.pluck().get(key);
  }

  putMeta(key: string, value: string): void {
    this.db.prepare(`INSERT OR REPLACE INTO ${META} (key, value) VALUES (?, ?)`).run(key, value);
  }

  /** A random id that is created on first use. */
  idOf(key: string): string {
    const stored = this.meta(key);
    const id = stored ?? randomUUID();
    if (!stored) this.putMeta(key, id);
    return id;
  }

  installation(): string {
    return this.idOf('installation');
  }

  #count(): number {
    const count = this.db.prepare<[string], number>(
      `SELECT count(*) FROM ${EVENTS} WHERE actor = ?`,
    );
    return count.pluck().get(this.actor) ?? 0;
  }

  /** The bounds hold for all actors together. */
  #trim(): void {
    this.db.prepare(`DELETE FROM ${EVENTS} WHERE at < ?`).run(Date.now() - MAX_AGE_MS);
    // LIMIT -1 sets no limit, so the OFFSET spares the newest 2,000 and the rest goes. If the
    // payloads left then add up to more than 1,048,576, the oldest 100 go at once.
    this.db.exec(`DELETE FROM ${EVENTS} WHERE event_id IN (
        SELECT event_id FROM ${EVENTS} ORDER BY at DESC, event_id DESC LIMIT -1 OFFSET ${MAX_EVENTS});
      DELETE FROM ${EVENTS} WHERE event_id IN (
        SELECT event_id FROM ${EVENTS} WHERE (SELECT total(length(payload)) FROM ${EVENTS}) > ${MAX_BYTES}
          ORDER BY at LIMIT ${DROPPED_WHEN_FULL})`);
  }
}

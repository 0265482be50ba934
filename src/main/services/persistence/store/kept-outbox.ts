import { logger } from '@main/logger';
import { CHAT_STATUS_FAILED } from '@shared/chat/catalog';
import { isRecord, parseJson } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import type { StoreDatabase } from './connection';
import { hasTable } from './layout';
import {
  PENDING_CHANGES,
  PENDING_DAY_OVERRIDES,
  PROGRAM_ADOPTIONS,
  STUDIO_COMMANDS,
  STUDIO_DRAFTS,
  STUDIO_INSTANCE_DRAFTS,
  UNSENT_CHANGES,
} from './queue-tables';
import { queuedChanges } from './queued-changes';
import { readableRows } from './readable-rows';
import { type MirrorRow, parseRow } from './rows';

export const KEPT_OUTBOX_TABLE = '_kept_outbox';

/** Queues whose rows hold a list of changes. */
const KEPT_QUEUE_SOURCES: ReadonlySet<string> = new Set([PENDING_CHANGES, PENDING_DAY_OVERRIDES]);

/** The tables of this database whose rows outlive a session that ended without the user's choice. */
const KEPT_OUTBOX_SOURCES = [
  PENDING_CHANGES,
  UNSENT_CHANGES,
  PROGRAM_ADOPTIONS,
  PENDING_DAY_OVERRIDES,
  STUDIO_COMMANDS,
  STUDIO_DRAFTS,
  STUDIO_INSTANCE_DRAFTS,
  'chat_messages',
] as const;

/** Of the messages, only those that never reached the server are nowhere else. */
const FAILED = `data ->> 'status' = '${CHAT_STATUS_FAILED}'`;

/** How long work waits for an author who doesn't come back to this computer. */
export const KEPT_FOR_MS = 183 * DAY_MS;

export interface KeptRow {
  /** Names this copy; the same queue row can be kept more than once. */
  readonly id: string;
  readonly source: string;
  readonly keptAt: string;
  readonly row: MirrorRow;
}

export interface TakenOutbox {
  /** Oldest first. */
  readonly rows: readonly KeptRow[];
  /** How many could not be read. */
  readonly discarded: number;
}

/** Returns the row to keep, changed or not, or null to drop it. */
export type KeptRowFilter = (source: string, row: MirrorRow) => MirrorRow | null;

interface StoredKeptRow {
  readonly id: string;
  readonly owner: string;
  readonly source: string;
  readonly data: string;
  readonly kept_at: string;
}

function ensureKeptOutboxTable(db: StoreDatabase): void {
  db.exec(`CREATE TABLE IF NOT EXISTS ${KEPT_OUTBOX_TABLE} (
    id TEXT PRIMARY KEY,
    owner TEXT NOT NULL,
    source TEXT NOT NULL,
    data TEXT NOT NULL,
    kept_at TEXT NOT NULL
  )`);
}

/** Every keep has its own time in the key, so a second forced end adds to the first. */
function keeper(
  db: StoreDatabase,
  owner: string,
): (source: string, key: string, data: string) => void {
  const keptAt = new Date().toISOString();
  const insert = db.prepare(
    `INSERT OR REPLACE INTO ${KEPT_OUTBOX_TABLE} (id, owner, source, data, kept_at) VALUES (?, ?, ?, ?, ?)`,
  );
  return (source, key, data) =>
    void insert.run(`${source}::${key}::${keptAt}`, owner, source, data, keptAt);
}

/** Queues emptied by sending, and programs that the server already has, need no keeping. */
function isUnsent(source: string, data: string): boolean {
  if (KEPT_QUEUE_SOURCES.has(source)) return queuedChanges(data).length > 0;
  return source !== PROGRAM_ADOPTIONS || parseRow(data).status !== 'acknowledged';
}

/** Puts the unsent work of `db` aside in `to` for its account, before the mirror is wiped. */
export function moveOutboxToKept(db: StoreDatabase, to: StoreDatabase, owner: string): number {
  return to.transaction(() => {
    ensureKeptOutboxTable(to);
    const keep = keeper(to, owner);
    let kept = 0;
    for (const source of KEPT_OUTBOX_SOURCES.filter((table) => hasTable(db, table))) {
      const where = source === 'chat_messages' ? FAILED : undefined;
      const rows = readableRows(db, 'SELECT id, data, deleted_at', source, where);
      for (const [id, data, deletedAt] of rows) {
        if (deletedAt !== null || !isUnsent(source, String(data))) continue;
        keep(source, String(id), String(data));
        kept += 1;
      }
    }
    return kept;
  })();
}

/** Keeps rows of a queue that lives outside this database. */
export function keepRowsFor(
  db: StoreDatabase,
  owner: string,
  source: string,
  rows: readonly MirrorRow[],
): number {
  return db.transaction(() => {
    ensureKeptOutboxTable(db);
    const keep = keeper(db, owner);
    let kept = 0;
    for (const row of rows) {
      if (typeof row.id !== 'string' || !row.id) continue;
      keep(source, row.id, JSON.stringify(row));
      kept += 1;
    }
    return kept;
  })();
}

/** For an account whose user agreed to lose what was not sent. */
export function discardKeptOutbox(db: StoreDatabase, owner: string): void {
  if (!hasTable(db, KEPT_OUTBOX_TABLE)) return;
  const { changes } = db.prepare(`DELETE FROM ${KEPT_OUTBOX_TABLE} WHERE owner = ?`).run(owner);
  if (changes > 0) {
    logger.warn(`[SdkStorage] Discarded ${changes} kept outbox row(s) of a previous session`);
  }
}

export function countKeptOutboxRows(db: StoreDatabase, owner?: string): number {
  if (!hasTable(db, KEPT_OUTBOX_TABLE)) return 0;
  const count = db
    .prepare(`SELECT COUNT(*) FROM ${KEPT_OUTBOX_TABLE} WHERE owner = COALESCE(?, owner)`)
    .pluck()
    .get(owner ?? null);
  return Number(count);
}

const keptRowsOf = (db: StoreDatabase, owner: string): StoredKeptRow[] =>
  hasTable(db, KEPT_OUTBOX_TABLE)
    ? db
        .prepare<[string], StoredKeptRow>(
          `SELECT * FROM ${KEPT_OUTBOX_TABLE} WHERE owner = ?
            ORDER BY source <> '${PROGRAM_ADOPTIONS}', kept_at, id`,
        )
        .all(owner)
    : [];

/** Every change of a queue counts individually, so that nobody sees "nothing pending" too early. */
export const countKeptWorkFor = (db: StoreDatabase, owner: string): number =>
  keptRowsOf(db, owner).reduce(
    (sum, { source, data }) =>
      sum + (KEPT_QUEUE_SOURCES.has(source) ? queuedChanges(data).length : 1),
    0,
  );

/** Applies a revocation to the kept rows, adoptions first. */
export function filterKeptRowsFor(db: StoreDatabase, owner: string, filter: KeptRowFilter): void {
  db.transaction(() => {
    const stored = keptRowsOf(db, owner);
    if (stored.length === 0) return;
    const left = filterUntilStable(stored, filter);
    const remove = db.prepare(`DELETE FROM ${KEPT_OUTBOX_TABLE} WHERE id = ?`);
    const update = db.prepare(`UPDATE ${KEPT_OUTBOX_TABLE} SET data = ? WHERE id = ?`);
    for (const { id, data } of stored) {
      const text = left.get(id);
      if (text === undefined) remove.run(id);
      else if (text !== data) update.run(text, id);
    }
  })();
}

/**
 * What is left of the rows, by id. A row that is dropped can change the result for the others, so
 * the filter runs until a pass changes nothing.
 */
function filterUntilStable(
  stored: readonly StoredKeptRow[],
  filter: KeptRowFilter,
): ReadonlyMap<string, string> {
  const left = new Map(stored.map(({ id, data }) => [id, data]));
  let isStable = false;
  while (!isStable) {
    isStable = true;
    for (const { id, source } of stored) {
      const text = left.get(id);
      const row = text && readableRow(text);
      if (!row) continue;
      const kept = filter(source, row);
      const next = kept && JSON.stringify(kept);
      if (next === text) continue;
      isStable = false;
      if (next === null) left.delete(id);
      else left.set(id, next);
    }
  }
  return left;
}

function readableRow(text: string): MirrorRow | null {
  const row = parseJson(text);
  return isRecord(row) ? row : null;
}

/**
 * Returns the account's kept rows. Everybody else's wait half a year for their own author, who may
 * share this computer. They stay here until their queue has stored them and `releaseKeptRows` says so: a crash
 * in between must not lose them.
 */
export function takeKeptOutbox(db: StoreDatabase, userId: string): TakenOutbox {
  if (!hasTable(db, KEPT_OUTBOX_TABLE)) return { rows: [], discarded: 0 };
  const taken = db.transaction(() => {
    db.prepare(`DELETE FROM ${KEPT_OUTBOX_TABLE} WHERE owner <> ? AND kept_at < ?`).run(
      userId,
      new Date(Date.now() - KEPT_FOR_MS).toISOString(),
    );
    const stored = db
      .prepare<[string], StoredKeptRow>(
        `SELECT * FROM ${KEPT_OUTBOX_TABLE} WHERE owner = ? ORDER BY kept_at, id`,
      )
      .all(userId);
    const rows = stored.flatMap(({ id, source, data, kept_at: keptAt }) => {
      const row = readableRow(data);
      return row ? [{ id, source, keptAt, row }] : [];
    });
    const mine = new Set(rows.map(({ id }) => id));
    releaseKeptRows(
      db,
      stored.filter(({ id }) => !mine.has(id)),
    );
    return { rows, discarded: stored.length - rows.length };
  })();
  if (taken.discarded > 0) {
    logger.warn(`[SdkStorage] Discarded ${taken.discarded} unreadable kept outbox row(s)`);
  }
  return taken;
}

/** Forgets kept rows that are safe in their queues. */
export function releaseKeptRows(db: StoreDatabase, rows: readonly { readonly id: string }[]): void {
  if (rows.length === 0 || !hasTable(db, KEPT_OUTBOX_TABLE)) return;
  db.prepare(`DELETE FROM ${KEPT_OUTBOX_TABLE} WHERE id IN (SELECT value FROM json_each(?))`).run(
    JSON.stringify(rows.map(({ id }) => id)),
  );
}

/** Stores the mutations that pages keep in a queue of their own, so that they survive a restart. */
import { setTimeout as sleep } from 'node:timers/promises';
import type { StoredMutationRecord } from '@shared/bridge/members/unexposed';
import { isFiniteNumber, textOrNull } from '@shared/core/guards';
import { requiresHealthPolicy } from '@shared/health/health-tables';
import { logger } from '../../logger';
import { healthErasureState } from '../persistence/health/erasure-state';
import { sdkOutboxDb } from '../persistence/outbox-db';
import { sdkStorage } from '../persistence/sdk-storage';
import type { StoreDatabase } from '../persistence/store/connection';
import { WINDOW_INTENTS, WINDOW_QUEUE } from '../persistence/store/queue-tables';
import { mainSdkService } from '../sdk/main-sdk-service';

const READINESS_ATTEMPTS = 20;
const READINESS_WAIT_MS = 100;

/** Runs `work` in one transaction as soon as the store is open; null if it stays closed. */
export async function withMutationQueue<T>(
  work: (queue: WindowMutationQueue) => T,
): Promise<T | null> {
  for (let attempt = 0; attempt < READINESS_ATTEMPTS; attempt += 1) {
    const db = sdkOutboxDb();
    if (db) return sdkStorage.atomicWrite(() => work(new WindowMutationQueue(db)));
    logger.warn('[mutation-queue-ipc] DB not ready, deferring table creation');
    await sleep(READINESS_WAIT_MS);
  }
  return null;
}

export class WindowMutationQueue {
  constructor(private readonly db: StoreDatabase) {
    // Every time, since a sign-out drops the table.
    db.exec(`CREATE TABLE IF NOT EXISTS ${WINDOW_QUEUE} (
      id TEXT PRIMARY KEY,
      data TEXT NOT NULL,
      enqueued_at INTEGER NOT NULL DEFAULT 0
    )`);
  }

  load(): StoredMutationRecord[] {
    return this.db
      .prepare<[], string>(`SELECT data FROM ${WINDOW_QUEUE} ORDER BY enqueued_at`)
      .pluck()
      .all()
      .map((data) => JSON.parse(data));
  }

  /** Replaces the queue. A record first seen here may be of any age, so it gets no epochs. */
  save(records: readonly StoredMutationRecord[]): void {
    this.clear();
    for (const record of records) this.#put(record, false);
  }

  upsert(record: StoredMutationRecord): void {
    const queued = this.db.prepare(`SELECT 1 FROM ${WINDOW_QUEUE} WHERE id = ?`).get(record.id);
    this.#put(record, !queued);
  }

  remove(ids: readonly string[]): void {
    const remove = this.db.prepare(`DELETE FROM ${WINDOW_QUEUE} WHERE id = ?`);
    for (const id of ids) remove.run(id);
  }

  clear(): void {
    this.db.exec(`DELETE FROM ${WINDOW_QUEUE}`);
  }

  #put(record: StoredMutationRecord, isFresh: boolean): void {
    const { id, table, enqueuedAt } = record;
    const actor = mainSdkService.getUserId();
    if (actor) captureHealthIntent(actor, id, isFresh, textOrNull(table) ?? undefined);
    this.db
      .prepare(`INSERT OR REPLACE INTO ${WINDOW_QUEUE} (id, data, enqueued_at) VALUES (?, ?, ?)`)
      .run(id, JSON.stringify(record), isFiniteNumber(enqueuedAt) ? enqueuedAt : 0);
  }
}

/** Records, permanently, under which consents a record was made. An erasure relies on that. */
function captureHealthIntent(actor: string, id: string, isFresh: boolean, table?: string): void {
  const key = `${actor}:${id}`;
  if (!requiresHealthPolicy(table) || sdkStorage.getRawRowById(WINDOW_INTENTS, key)) return;
  const epochs = isFresh ? healthErasureState.snapshot(actor, table) : {};
  sdkStorage.storeRows(WINDOW_INTENTS, [{ id: key, actor, epochs: JSON.stringify(epochs) }]);
}

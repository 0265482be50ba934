import { logger } from '@main/logger';
import { DAY_MS } from '@shared/days/civil-day';
import { unsentRowKeys } from './bookkeeping';
import type { StoreDatabase } from './connection';
import { isMissingTable } from './engine-errors';
import { isSafeTableName } from './layout';

const RETENTION_DAYS = 365;
const PRUNE_INTERVAL_MS = DAY_MS;
const MEGABYTE = 1024 * 1024;
const SIZE_WARN_BYTES = 500 * MEGABYTE;

/** The streams in which tombstones pile up. */
const PRUNED_TABLES = ['metric_entries', 'notifications', 'chat_messages'] as const;

function cutoff(now: Date): string {
  const date = new Date(now);
  date.setDate(date.getDate() - RETENTION_DAYS);
  return date.toISOString();
}

/**
 * Removes old tombstones; live rows stay, however old. A tombstone whose delete still waits to
 * be sent stays too: without it the next full pull would bring the row back to life.
 */
export function pruneOldRows(
  db: StoreDatabase,
  tables: readonly string[] = PRUNED_TABLES,
  now = new Date(),
): number {
  const before = cutoff(now);
  return tables.filter(isSafeTableName).reduce((total, table) => {
    const pruned = pruneTable(db, table, before);
    if (pruned > 0) logger.info(`[SdkStorage] Pruned ${pruned} old rows from ${table}`);
    return total + pruned;
  }, 0);
}

function pruneTable(db: StoreDatabase, table: string, before: string): number {
  try {
    return db
      .prepare(
        `DELETE FROM "${table}" WHERE deleted_at IS NOT NULL AND updated_at < ?
          AND id NOT IN (SELECT value FROM json_each(?))`,
      )
      .run(before, JSON.stringify(unsentRowKeys(db, table))).changes;
  } catch (error) {
    if (!isMissingTable(error)) logger.warn(`[SdkStorage] Could not prune ${table}:`, error);
    return 0;
  }
}

export interface DbSize {
  readonly sizeBytes: number;
  readonly warning: boolean;
}

const getDbSizeBytes = (db: StoreDatabase): number =>
  Number(db.pragma('page_count', { simple: true })) *
  Number(db.pragma('page_size', { simple: true }));

export function checkDbSize(db: StoreDatabase, sizeBytes = getDbSizeBytes(db)): DbSize {
  const warning = sizeBytes > SIZE_WARN_BYTES;
  if (warning) {
    logger.warn(
      `[SdkStorage] Database size is ${(sizeBytes / MEGABYTE).toFixed(1)} MB — exceeds 500 MB threshold. Consider pruning old data.`,
    );
  }
  return { sizeBytes, warning };
}

/** Prunes at most once a day; safe to call after every pass of the synchronisation. */
export class Pruner {
  #lastRun: number | null = null;

  maybePrune(db: StoreDatabase, now = Date.now()): void {
    if (this.#lastRun !== null && now - this.#lastRun < PRUNE_INTERVAL_MS) return;
    this.#lastRun = now;
    try {
      pruneOldRows(db, PRUNED_TABLES, new Date(now));
      checkDbSize(db);
    } catch (error) {
      logger.error('[SdkStorage] maybePrune failed:', error);
    }
  }
}

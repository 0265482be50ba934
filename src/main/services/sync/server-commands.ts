/** What comes before and after a write that a server route makes in place of the outbox. */

import { setTimeout as sleep } from 'node:timers/promises';
import { asRecord, isRecord } from '@shared/core/guards';
import type { TableName } from '@shared/sdk/schema/tables';
import type { TableRow } from '@shared/sdk/table-row';
import { logger } from '../../logger';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import type { Where } from '../persistence/reader/query';
import type { MirrorRow } from '../persistence/sdk-storage';
import { captureIdentity } from '../sdk/identity-guard';
import { mainSdkService } from '../sdk/main-sdk-service';
import { HINT_REPOLL_DELAY_MS } from './hint-repoll-scheduler';
import { sdkSyncService } from './sdk-sync-service';

/**
 * Pushes the tables' queued changes and throws `stillSyncing` if any are left: the server must
 * not decide on a state that the user has already changed.
 */
export async function flushFirst(
  tables: readonly TableName[],
  stillSyncing: string | Error,
): Promise<void> {
  const identity = captureIdentity();
  for (const table of tables) {
    const repository = mainSdkService.getOfflineRepo(table);
    await repository.flushPendingChanges();
    identity.assertSame();
    // The same user may have signed out and in again; a disposed repository counts nothing.
    if (repository.isDisposed()) throw new Error('Identity changed');
    if (repository.getPendingCount() > 0) {
      throw typeof stillSyncing === 'string' ? new Error(stillSyncing) : stillSyncing;
    }
  }
}

const deferred = (table: TableName) => (error: unknown) =>
  logger.warn(`[SdkSync] Refresh of ${table} deferred to the next pull:`, error);

/** Never fails: the server has committed the rows, and the next pull brings them anyway. */
export const storeCommittedRows = (table: TableName, rows: readonly MirrorRow[]): Promise<void> =>
  sdkSyncService.applyCommittedRows(table, rows).catch(deferred(table));

/** Stores the response's `sync_rows`, or pulls the tables when it has none. Never fails. */
export async function applySyncRowsOrPull(
  response: unknown,
  tables: readonly TableName[],
): Promise<void> {
  const { sync_rows: committed } = asRecord(response);
  await Promise.all(
    tables.map((table) => {
      if (!isRecord(committed)) return sdkSyncService.syncSingleTable(table).catch(deferred(table));
      const rows = committed[table];
      return storeCommittedRows(table, Array.isArray(rows) ? rows.filter(isRecord) : []);
    }),
  );
}

const ARRIVAL_CHECK_MS = 3000;
/** Within it, who was told that a write failed tries again. */
const RETRY_MS = 5 * 60_000;

/**
 * Finds the row that a write without a response has made, among those that fit and weren't there
 * before. The server hands out its youngest rows late, so only after a while does none mean none.
 * `mayRecur`: whoever sends the same again wants another once the lists show it, unless they have only
 * just read that it failed.
 */
export function arrivalIn<T extends TableName>(
  table: T,
  where: Where<T>,
  { mayRecur = false } = {},
): () => Promise<TableRow<T> | undefined> {
  const fitting = () => mirrorReader.rows(table, { where });
  const known = new Set(fitting().map(({ id }) => id));
  const arrived = () => fitting().find(({ id }) => !known.has(id));
  const { isSame } = captureIdentity();
  let end: number | undefined;
  return async () => {
    const isRetry = end === undefined || Date.now() < end + RETRY_MS;
    if (mayRecur && !isRetry && isSame() && arrived()) return undefined;
    end ??= Date.now() + HINT_REPOLL_DELAY_MS;
    for (;;) {
      await sdkSyncService.syncSingleTable(table);
      const row = isSame() ? arrived() : undefined;
      if (row || !isSame() || Date.now() >= end) return row;
      await sleep(ARRIVAL_CHECK_MS, undefined, { ref: false });
    }
  };
}

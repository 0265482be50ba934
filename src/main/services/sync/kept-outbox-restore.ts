import { isRecord } from '@shared/guards';
import { logger } from '../logger';
import { type MirrorRow, sdkStorage } from '../persistence/sdk-storage';
import { mainSdkService } from '../sdk/main-sdk-service';
import { isPendingChange, type PendingChange } from '../sdk/offline/pending-change';
import { notifyUnsentChanged, unsentLedger } from '../sdk/offline/unsent-ledger';

const OUTBOX_TABLE = '_pending_changes';
const UNSENT_TABLE = '_unsent_changes';

export interface KeptOutboxRestore {
  readonly changes: number;
  readonly unsent: number;
  readonly discarded: number;
}

/**
 * Hands back the work that a forced sign-out had put aside for this account. It goes under
 * whatever the new session has queued since: the newer edit of a field wins.
 */
export function restoreKeptOutbox(userId: string): KeptOutboxRestore {
  const { rows, discarded } = sdkStorage.takeKeptOutbox(userId);
  if (rows.length === 0) return { changes: 0, unsent: 0, discarded };
  const of = (source: string) =>
    rows.filter((kept) => kept.source === source).map(({ row }) => row);

  let changes = 0;
  for (const [table, kept] of groupByTable(of(OUTBOX_TABLE)))
    changes += restoreChanges(userId, table, kept);
  const unsent = restoreUnsent(of(UNSENT_TABLE));

  logger.info(
    `[KeptOutbox] Restored ${changes} queued and ${unsent} parked change(s) from the last forced ` +
      `sign-out${discarded > 0 ? `; discarded ${discarded} row(s) of another account` : ''}`,
  );
  if (changes > 0)
    mainSdkService
      .drainOutbox('kept-outbox-restore')
      .catch((error) => logger.error('[KeptOutbox] Drain after restore failed:', error));
  return { changes, unsent, discarded };
}

function groupByTable(rows: readonly MirrorRow[]): Map<string, PendingChange[]> {
  const tables = new Map<string, PendingChange[]>();
  for (const row of rows) {
    if (typeof row.id !== 'string') continue;
    tables.set(row.id, [...(tables.get(row.id) ?? []), ...parseChanges(row.changes)]);
  }
  return tables;
}

function parseChanges(text: unknown): PendingChange[] {
  try {
    const changes: unknown = typeof text === 'string' ? JSON.parse(text) : text;
    return Array.isArray(changes) ? changes.filter(isPendingChange) : [];
  } catch {
    return [];
  }
}

function restoreChanges(userId: string, table: string, kept: readonly PendingChange[]): number {
  try {
    return mainSdkService.getOfflineRepo(table).adoptKeptChanges(kept);
  } catch (error) {
    logger.warn(`[KeptOutbox] Could not restore ${kept.length} kept change(s) of ${table}:`, error);
    // Back where they were: the next sign-in of this account tries again.
    sdkStorage.keepRowsFor(userId, OUTBOX_TABLE, [
      { id: table, table_name: table, changes: JSON.stringify(kept) },
    ]);
    return 0;
  }
}

/** Newest first, so that of two kept copies of one entry the newer is restored. */
function restoreUnsent(rows: readonly MirrorRow[]): number {
  let restored = 0;
  for (const row of rows.toReversed()) {
    if (!isRecord(row) || typeof row.id !== 'string' || unsentLedger.getByKey(row.id)) continue;
    try {
      unsentLedger.put(row);
      restored += 1;
    } catch (error) {
      logger.error('[KeptOutbox] Could not restore a parked change:', error);
    }
  }
  if (restored > 0) notifyUnsentChanged();
  return restored;
}

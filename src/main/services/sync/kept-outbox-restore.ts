import { groupBy } from '@shared/core/group-by';
import { isText } from '@shared/core/guards';
import { withParts } from '@shared/sdk/schema/references';
import { logger } from '../../logger';
import { KEPT_CHAT_SOURCE, restoreKeptChat } from '../chat/outbox/kept-rows';
import { type KeptRow, sdkStorage } from '../persistence/sdk-storage';
import {
  PENDING_CHANGES,
  PENDING_DAY_OVERRIDES,
  PROGRAM_ADOPTIONS,
  UNSENT_CHANGES,
} from '../persistence/store/queue-tables';
import { queuedChanges } from '../persistence/store/queued-changes';
import { mainSdkService } from '../sdk/main-sdk-service';
import { isPendingChange } from '../sdk/offline/change/pending-change';
import { isUnsentEntry } from '../sdk/offline/queues/unsent-ledger';
import { drainSideQueues, sideQueues } from './side-queues';

export interface KeptOutboxRestore {
  readonly changes: number;
  readonly unsent: number;
  readonly dayOverrides: number;
  readonly chat: number;
  readonly discarded: number;
}

/**
 * Restores the work that a forced sign-out had put aside for this account. It goes under whatever
 * the new session has queued since: the newer edit of a field wins. A kept row is released only
 * when its queue has stored it, so that a failure costs nothing but time.
 */
export function restoreKeptOutbox(userId: string): KeptOutboxRestore {
  const { rows, discarded } = sdkStorage.takeKeptOutbox(userId);
  if (rows.length === 0) return { changes: 0, unsent: 0, dayOverrides: 0, chat: 0, discarded };
  const from = (source: string) => rows.filter((kept) => kept.source === source);

  // Edits of an adopted program would be refused for good without it: on failure all stays kept.
  for (const kept of from(PROGRAM_ADOPTIONS).toReversed()) restoreSideRow(kept);
  const dayOverrides = restoreSideQueues(rows.filter(({ source }) => source !== PROGRAM_ADOPTIONS));
  // What of a queued change gives way to a colleague's joins what had given way before.
  const unsent = restoreUnsent(from(UNSENT_CHANGES));
  let changes = 0;
  // A deletion is compared with the server's versions of the parts, before own edits cover those.
  const queues = from(PENDING_CHANGES).filter(({ row }) => isText(row.table_name));
  const tables = [...groupBy(queues, ({ row }) => String(row.table_name))].sort(
    ([a], [b]) => withParts(b).length - withParts(a).length,
  );
  for (const [table, kept] of tables) changes += restoreChanges(table, kept);
  const chat = from(KEPT_CHAT_SOURCE);
  void restoreKeptChat(chat);

  logger.info(
    `[KeptOutbox] Restored ${changes} queued and ${unsent} parked change(s), ${dayOverrides} ` +
      `day-override op(s) and ${chat.length} chat operation(s) from the last forced sign-out` +
      `${discarded > 0 ? `; discarded ${discarded} unreadable row(s)` : ''}`,
  );
  if (changes > 0)
    mainSdkService
      .drainOutbox('kept-outbox-restore')
      .catch((error) => logger.error('[KeptOutbox] Drain after restore failed:', error));
  drainSideQueues();
  return { changes, unsent, dayOverrides, chat: chat.length, discarded };
}

/** Returns the result from the row's queue; a row of no side queue is left alone. */
function restoreSideRow(kept: KeptRow): unknown {
  const restore = sideQueues().find(({ restore }) => kept.source in restore)?.restore[kept.source];
  if (!restore) return undefined;
  const outcome = restore(kept.row);
  sdkStorage.releaseKeptRows([kept]);
  return outcome;
}

/** Row by row, so that a failure holds nothing else back. Returns the day overrides adopted. */
function restoreSideQueues(rows: readonly KeptRow[]): number {
  let dayOverrides = 0;
  // Newest first: a queue keeps what it already has.
  for (const kept of rows.toReversed()) {
    try {
      const outcome = restoreSideRow(kept);
      if (kept.source === PENDING_DAY_OVERRIDES) dayOverrides += Number(outcome ?? 0);
    } catch (error) {
      logger.error(`[KeptOutbox] Could not restore a row of ${kept.source}:`, error);
    }
  }
  return dayOverrides;
}

function restoreChanges(table: string, kept: readonly KeptRow[]): number {
  const changes = kept.flatMap(({ row }) => queuedChanges(row).filter(isPendingChange));
  try {
    const adopted = mainSdkService.getOfflineRepo(table).adoptKeptChanges(changes);
    sdkStorage.releaseKeptRows(kept);
    return adopted;
  } catch (error) {
    logger.error(
      `[KeptOutbox] Could not restore ${changes.length} kept change(s) of ${table}:`,
      error,
    );
    return 0;
  }
}

/** Newest first: each goes beneath what is parked already. */
function restoreUnsent(rows: readonly KeptRow[]): number {
  let restored = 0;
  for (const kept of rows.toReversed()) {
    const entry = kept.row;
    try {
      if (isUnsentEntry(entry)) {
        mainSdkService.getOfflineRepo(entry.table).adoptKeptEntry(entry);
        restored += 1;
      }
      sdkStorage.releaseKeptRows([kept]);
    } catch (error) {
      logger.error('[KeptOutbox] Could not restore a parked change:', error);
    }
  }
  return restored;
}

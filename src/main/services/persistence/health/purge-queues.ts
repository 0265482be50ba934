import { isRecord } from '@shared/core/guards';
import type { ConsentEpochs } from '@shared/health/health-consent';
import type { SdkStorageService } from '../sdk-storage';
import {
  PENDING_CHANGES,
  UNSENT_CHANGES,
  WINDOW_INTENTS,
  WINDOW_QUEUE,
} from '../store/queue-tables';
import { withoutChanges } from '../store/queued-changes';
import type { MirrorRow } from '../store/rows';
import type { ErasureOrder } from './erasure-order';
import { isCoveredByErasure, type QueuedChange } from './queued-change';

const recordOf = (value: unknown): MirrorRow => (isRecord(value) ? { ...value } : {});
const textOf = (value: unknown) => (typeof value === 'string' ? value : '');

function epochsOf(value: unknown): ConsentEpochs {
  const epochs = typeof value === 'string' ? JSON.parse(value) : value;
  return Object.fromEntries(
    Object.entries(recordOf(epochs)).filter(
      (entry): entry is [string, number] => typeof entry[1] === 'number',
    ),
  );
}

/** Reads a change as its queue stored it. */
function changeOf(stored: unknown): QueuedChange {
  const change = recordOf(stored);
  return {
    table: textOf(change.table),
    id: textOf(change.id),
    data: recordOf(change.data),
    withdrawn: recordOf(change.withdrawn),
    timestamp: textOf(change.timestamp),
    healthConsentEpochs: epochsOf(change.healthConsentEpochs),
    ...(isRecord(change.earlier) && { earlier: changeOf(change.earlier) }),
  };
}

/**
 * Removes work from every queue that would send erased data again: the outbox, the ledger of parked
 * changes, work kept for the next sign-in and the queue of the windows.
 */
export class QueuePurge {
  constructor(
    private readonly store: SdkStorageService,
    private readonly order: ErasureOrder,
  ) {}

  /** Returns whether parked changes were removed, since the windows list them. */
  run(): boolean {
    const { store, order } = this;
    this.purgeOutbox();
    const ledgerChanged = this.purgeLedger();
    store.filterKeptRowsFor(order.actor, (source, row) => {
      if (source === PENDING_CHANGES) return this.remainderOf(row);
      return source === UNSENT_CHANGES && this.isCovered(changeOf(row.change)) ? null : row;
    });
    this.purgeWindowQueue();
    return ledgerChanged;
  }

  private purgeOutbox(): void {
    const rows = this.rowsOf(PENDING_CHANGES);
    const shortened = rows.map((row) => this.remainderOf(row)).filter((row, i) => row !== rows[i]);
    this.store.storeRows(PENDING_CHANGES, shortened);
  }

  private purgeLedger(): boolean {
    const gone = this.rowsOf(UNSENT_CHANGES).filter(({ change }) =>
      this.isCovered(changeOf(change)),
    );
    this.store.deleteRows(
      UNSENT_CHANGES,
      gone.map(({ id }) => textOf(id)),
      false,
    );
    return gone.length > 0;
  }

  private purgeWindowQueue(): void {
    const gone = this.rowsOf(WINDOW_QUEUE).filter((record) => {
      const intent = this.store.getRawRowById(WINDOW_INTENTS, `${this.order.actor}:${record.id}`);
      return this.isCovered({
        table: textOf(record.table),
        id: textOf(record.entityId),
        data: {
          ...recordOf(record.originalSnapshot),
          ...recordOf(record.newEntity),
          ...recordOf(record.patch),
        },
        timestamp: typeof record.enqueuedAt === 'number' ? record.enqueuedAt : 0,
        healthConsentEpochs: epochsOf(intent?.epochs),
      });
    });
    this.store.deleteRows(
      WINDOW_QUEUE,
      gone.map(({ id }) => textOf(id)),
      false,
    );
  }

  private rowsOf(table: string): MirrorRow[] {
    return this.store.hasTable(table) ? this.store.getRows(table, true, true) : [];
  }

  /** The outbox row without the covered changes, or the row itself when there are none. */
  private remainderOf(row: MirrorRow): MirrorRow {
    return withoutChanges(row, (change) => this.isCovered(changeOf(change))).row;
  }

  private isCovered(change: QueuedChange): boolean {
    return isCoveredByErasure(this.order, change, (table, id) =>
      this.store.getRawRowById(table, id),
    );
  }
}

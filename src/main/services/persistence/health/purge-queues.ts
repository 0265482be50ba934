/*
 * Applies one erasure order to the queues of unsent work. Stored rows are turned into a common
 * change shape, `unerasedChange` decides what is left of each, and the result is written back or
 * the row deleted. Object identity carries the answer throughout: the same object means nothing
 * was erased, a new one means part of it was, and null means nothing is left.
 */
import { asRecord, isRecord, type UnknownRecord } from '@shared/core/guards';
import type { ConsentEpochs } from '@shared/sdk/health-consent';
import type { SdkStorageService } from '../sdk-storage';
import {
  PENDING_CHANGES,
  UNSENT_CHANGES,
  WINDOW_INTENTS,
  WINDOW_QUEUE,
} from '../store/queue-tables';
import { reviseChanges } from '../store/queued-changes';
import type { MirrorRow } from '../store/rows';
import type { ErasureOrder } from './erasure-order';
import { type QueuedChange, unerasedChange } from './queued-change';

const textOf = (value: unknown) => (typeof value === 'string' ? value : '');

/**
 * Epochs may be stored as JSON text or as an object; entries that are not numbers are dropped, and
 * malformed text throws.
 */
function epochsOf(value: unknown): ConsentEpochs {
  const epochs = typeof value === 'string' ? JSON.parse(value) : value;
  return Object.fromEntries(
    Object.entries(asRecord(epochs)).filter(
      (entry): entry is [string, number] => typeof entry[1] === 'number',
    ),
  );
}

/** Reads a change as its queue stored it, with whatever else it holds. */
function changeOf(stored: unknown): QueuedChange {
  // An earlier change nested in this one is converted the same way, at any depth; one that is no
  // record is left out.
  const { earlier, ...change } = asRecord(stored);
  return {
    ...change,
    table: textOf(change.table),
    id: textOf(change.id),
    timestamp: textOf(change.timestamp),
    healthConsentEpochs: epochsOf(change.healthConsentEpochs),
    ...(isRecord(earlier) && { earlier: changeOf(earlier) }),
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

  /** Returns whether parked changes differ, since the windows list them. */
  run(): boolean {
    const { store, order } = this;
    this.purgeOutbox();
    const ledgerChanged = this.purgeLedger();
    store.filterKeptRowsFor(order.actor, (source, row) => {
      if (source === PENDING_CHANGES) return this.remainderOf(row);
      return source === UNSENT_CHANGES ? this.unerasedEntry(row) : row;
    });
    this.purgeWindowQueue();
    return ledgerChanged;
  }

  private purgeOutbox(): void {
    const rows = this.rowsOf(PENDING_CHANGES);
    // Only rows that came back as a new object are stored again.
    const shortened = rows.map((row) => this.remainderOf(row)).filter((row, i) => row !== rows[i]);
    this.store.storeRows(PENDING_CHANGES, shortened);
  }

  private purgeLedger(): boolean {
    const gone: string[] = [];
    const rewritten: MirrorRow[] = [];
    for (const entry of this.rowsOf(UNSENT_CHANGES)) {
      // Null deletes the entry, a new object replaces it, and the same object leaves it alone.
      const left = this.unerasedEntry(entry);
      if (!left) gone.push(textOf(entry.id));
      else if (left !== entry) rewritten.push(left);
    }
    this.store.deleteRows(UNSENT_CHANGES, gone, false);
    this.store.storeRows(UNSENT_CHANGES, rewritten);
    return gone.length + rewritten.length > 0;
  }

  private purgeWindowQueue(): void {
    // A window record is never shortened: if the erasure touches any part of its change, the whole
    // record goes.
    const gone = this.rowsOf(WINDOW_QUEUE).filter((record) => {
      const intent = this.store.getRawRowById(WINDOW_INTENTS, `${this.order.actor}:${record.id}`);
      const change = {
        table: textOf(record.table),
        id: textOf(record.entityId),
        data: {
          ...asRecord(record.originalSnapshot),
          ...asRecord(record.newEntity),
          ...asRecord(record.patch),
        },
        timestamp: typeof record.enqueuedAt === 'number' ? record.enqueuedAt : 0,
        healthConsentEpochs: epochsOf(intent?.epochs),
      };
      return this.unerased(change) !== change;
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

  /** The outbox row without what is erased, or the row itself when all of it stays. */
  private remainderOf(row: MirrorRow): MirrorRow {
    return reviseChanges(row, (change) => this.unerasedRecord(change)).row;
  }

  private unerasedEntry(entry: MirrorRow): MirrorRow | null {
    // An entry without a change record has nothing to judge and stays.
    if (!isRecord(entry.change)) return entry;
    const change = this.unerasedRecord(entry.change);
    return change === entry.change ? entry : change && { ...entry, change };
  }

  private unerasedRecord(stored: UnknownRecord): UnknownRecord | null {
    const change = changeOf(stored);
    // The comparison must be with the converted copy, since `changeOf` always makes a new object.
    // Returning `stored` itself then lets callers see that nothing changed.
    const left = this.unerased(change);
    return left === change ? stored : left && { ...left };
  }

  private unerased(change: QueuedChange): QueuedChange | null {
    // The lookup reads the mirror's current rows, so `purgeScope` runs this before it redacts
    // them.
    return unerasedChange(this.order, change, (table, id) => this.store.getRawRowById(table, id));
  }
}

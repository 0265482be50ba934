import { isRecord } from '@shared/guards';
import type { ConsentEpochs, HealthScope } from '@shared/health-consent';
import type { SdkStorageService } from '../sdk-storage';
import { queuedChanges } from '../store/queued-changes';
import type { MirrorRow } from '../store/rows';
import { healthIntentAfterCutoff } from './purge-listeners';
import { fallsUnderScope } from './queued-change';

/** What is to be erased on this machine: one scope of one user, up to the cutoff if there is one. */
export interface ErasureOrder {
  readonly actor: string;
  readonly scope: HealthScope;
  readonly epoch: number;
  readonly cutoff?: string;
}

const OUTBOX = '_pending_changes';
const UNSENT_LEDGER = '_unsent_changes';
const WINDOW_QUEUE = '_mutation_queue';
const WINDOW_INTENTS = '_legal_health_intents';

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

/**
 * Takes work out of every queue that would send erased data again: the outbox, the ledger of
 * parked changes, work kept for the next sign-in and the queue of the windows.
 */
export class QueuePurge {
  constructor(
    private readonly store: SdkStorageService,
    private readonly order: ErasureOrder,
  ) {}

  /** Answers whether parked changes went, which the windows list. */
  run(): boolean {
    const { store, order } = this;
    this.purgeOutbox();
    const ledgerChanged = this.purgeLedger();
    store.filterKeptRowsFor(order.actor, (source, row) => {
      if (source === OUTBOX) return this.remainderOf(row);
      return source === UNSENT_LEDGER && this.isCovered(recordOf(row.change)) ? null : row;
    });
    this.purgeWindowQueue();
    return ledgerChanged;
  }

  private purgeOutbox(): void {
    const rows = this.rowsOf(OUTBOX);
    const shortened = rows.map((row) => this.remainderOf(row)).filter((row, i) => row !== rows[i]);
    this.store.storeRows(OUTBOX, shortened);
  }

  private purgeLedger(): boolean {
    const gone = this.rowsOf(UNSENT_LEDGER).filter(({ change }) =>
      this.isCovered(recordOf(change)),
    );
    this.store.deleteRows(
      UNSENT_LEDGER,
      gone.map(({ id }) => textOf(id)),
      false,
    );
    return gone.length > 0;
  }

  private purgeWindowQueue(): void {
    const { actor, scope, epoch, cutoff } = this.order;
    const gone = this.rowsOf(WINDOW_QUEUE).filter((record) => {
      const intent = this.store.getRawRowById(WINDOW_INTENTS, `${actor}:${record.id}`);
      const enqueuedAt = typeof record.enqueuedAt === 'number' ? record.enqueuedAt : 0;
      if (healthIntentAfterCutoff(enqueuedAt, epochsOf(intent?.epochs), scope, epoch, cutoff)) {
        return false;
      }
      return this.writesCoveredRow(textOf(record.table), textOf(record.entityId), {
        ...recordOf(record.originalSnapshot),
        ...recordOf(record.newEntity),
        ...recordOf(record.patch),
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
    const changes = queuedChanges(row);
    const kept = changes.filter((change) => !this.isCovered(change));
    return kept.length === changes.length ? row : { ...row, changes: JSON.stringify(kept) };
  }

  /** A change can carry the earlier revision that the server may not have got. */
  private isCovered(change: Readonly<Record<string, unknown>>): boolean {
    if (isRecord(change.earlier) && this.isCovered(change.earlier)) return true;
    const { scope, epoch, cutoff } = this.order;
    const captured = epochsOf(change.healthConsentEpochs);
    if (healthIntentAfterCutoff(textOf(change.timestamp), captured, scope, epoch, cutoff)) {
      return false;
    }
    return this.writesCoveredRow(textOf(change.table), textOf(change.id), recordOf(change.data));
  }

  private writesCoveredRow(table: string, id: string, change: MirrorRow): boolean {
    const stored = this.store.getRawRowById(table, id);
    return fallsUnderScope({ table, stored, change, ...this.order });
  }
}

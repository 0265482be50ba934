import { type SdkStorageService, sdkStorage } from '../../../persistence/sdk-storage';
import { PENDING_CHANGES } from '../../../persistence/store/queue-tables';
import { queuedChanges, reviseChanges } from '../../../persistence/store/queued-changes';
import { isPendingChange, type PendingChange } from '../change/pending-change';
import { queueRowsOf } from './outbox';

/**
 * The outbox as it is stored, for code outside the repositories. Don't read `_pending_changes`
 * directly: a long queue is spread over several rows. This also sees tables whose repository
 * hasn't been created yet.
 */
export class StoredOutbox {
  constructor(private readonly store: SdkStorageService) {}

  /** The tables that have at least one pending change. */
  tables(): readonly string[] {
    return [...this.store.getPendingOutboxCounts().keys()];
  }

  /** One change per row, in the order in which the rows were first edited. */
  changesOf(table: string): readonly PendingChange[] {
    return queueRowsOf(this.store, table).flatMap<unknown>(queuedChanges).filter(isPendingChange);
  }

  isPending(table: string, rowId: string): boolean {
    return this.changesOf(table).some(({ id }) => id === rowId);
  }

  /**
   * Replaces each change by what `revise` returns, or drops it for null, and reports whether any
   * differs. If so, call the repository's `loadPendingChanges` right after the commit: it holds a
   * copy in memory.
   */
  rewrite(
    table: string,
    revise: (change: PendingChange) => PendingChange | null,
    at: string,
  ): boolean {
    const rewritten = queueRowsOf(this.store, table).flatMap((row) => {
      const revised = reviseChanges(row, (each) => (isPendingChange(each) ? revise(each) : each));
      return revised.row === row ? [] : { ...revised.row, updated_at: at };
    });
    if (rewritten.length > 0) this.store.storeRows(PENDING_CHANGES, rewritten);
    return rewritten.length > 0;
  }
}

export const storedOutbox = new StoredOutbox(sdkStorage);

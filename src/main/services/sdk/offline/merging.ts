import type { MirrorRow } from '../../persistence/sdk-storage';
import { isLater } from '../../persistence/store/instants';
import { isNestedTooDeeply, rowKeyFor } from '../../persistence/store/rows';
import { isBased, rebased, withVersion } from './change/document-edits';
import { isExplicitRestore } from './change/fold-change';
import { type PendingChange, waitingFields } from './change/pending-change';
import type { Parking } from './parking';
import { isConflictEntry } from './queues/unsent-ledger';
import type { Reconciler } from './reconcile';
import type { AfterCommit, TableCore } from './table-core';

/**
 * Keeps a table's queued edits in step with what others store. What gives way there, since both have
 * changed the same, is left to the user to decide.
 */
export class Merging {
  constructor(
    private readonly core: TableCore,
    private readonly reconciler: Reconciler,
    private readonly parking: Parking,
    private readonly push: () => void,
  ) {}

  /** Stores those of the pulled rows for which such an edit waits, and returns them. */
  meet(versions: readonly MirrorRow[], after: AfterCommit): ReadonlySet<MirrorRow> {
    const { ledger, outbox, store, table } = this.core;
    const met = new Set<MirrorRow>();
    const parked = new Map(
      ledger
        .list(table)
        .filter((entry) => !isConflictEntry(entry) && !outbox.get(entry.row_id))
        .map((entry) => [entry.row_id, entry]),
    );
    if (outbox.size + parked.size === 0) return met;
    for (const version of versions) {
      const id = rowKeyFor(table, version) ?? '';
      const entry = parked.get(id);
      const change = outbox.get(id) ?? entry?.change;
      if (!isBased(change) || isNestedTooDeeply(version)) continue;
      if (version.deleted_at && !isExplicitRestore(change)) continue;
      met.add(version);
      if (store.getRawRowById(table, id) && !isNews(change, version)) continue;
      const noted = withVersion(change, version);
      if (entry) ledger.put({ ...entry, change: noted });
      else outbox.put(noted);
      store.storeRows(table, [{ ...version, ...waitingFields(change) }]);
      this.core.rowChanged(after, id);
      if (this.bringInStep(id, after)) after.once('push', this.push);
    }
    return met;
  }

  /** Puts a queued edit on top of the newest version that is known here. False when it is already. */
  bringInStep(id: string, after: AfterCommit): boolean {
    const { outbox, store, table } = this.core;
    const live = outbox.get(id);
    const step = rebased(live);
    if (!step) return false;
    if (step.change) outbox.put(step.change);
    else outbox.remove(id);
    // Such as a deletion: no answer of the server will now tell of it.
    if (!step.change && live?.heldBack) this.reconciler.requestCanonicalReconcile(after);
    if (step.lost) this.parking.parkClash(step.lost, after);
    this.core.figuresJoined(after, id, step.shown);
    const row = store.getRawRowById(table, id);
    if (row) store.storeRows(table, [{ ...row, ...step.shown }]);
    this.core.rowChanged(after, id);
    return true;
  }
}

/** The server's version on which the oldest unconfirmed revision is based. */
const knownVersion = ({ base, earlier, theirs }: PendingChange): MirrorRow | undefined =>
  theirs ?? (earlier ? knownVersion(earlier) : base);

/** A page may have been under way since before the version that is already known. */
const isNews = (change: PendingChange, version: MirrorRow): boolean => {
  const known = knownVersion(change);
  return !known || isLater(version.updated_at, known.updated_at);
};

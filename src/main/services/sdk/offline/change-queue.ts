import { isLater } from '../../persistence/store/instants';
import { PENDING_CHANGES } from '../../persistence/store/queue-tables';
import { queuedChanges, withoutChanges } from '../../persistence/store/queued-changes';
import { isBased, rebased, withVersion } from './change/document-edits';
import { asRestore, foldPendingChange, isExplicitRestore } from './change/fold-change';
import {
  isDeletedHere,
  isPendingChange,
  isRemoval,
  type PendingChange,
  waitingFields,
} from './change/pending-change';
import { aboutRow } from './change/row-defaults';
import { latest } from './change/stamps';
import type { Parking } from './parking';
import { isConflictEntry, isMissingTemplateEntry, type UnsentEntry } from './queues/unsent-ledger';
import { besideMirror } from './removal-basis';
import { trailSave } from './save-trail';
import { isDefinite, renewedKey } from './server/failures';
import type { AfterCommit, TableCore } from './table-core';

/** Puts changes into a table's outbox, together with what the ledger already holds of their rows. */
export class ChangeQueue {
  constructor(
    private readonly core: TableCore,
    private readonly parking: Parking,
  ) {}

  /** Belongs into the transaction that writes the row. */
  queueChange(given: PendingChange, after: AfterCommit): void {
    const { account, deps, ledger, outbox, store, table } = this.core;
    const userId = account.getUserId();
    const read = (from: string, id: string) => store.getRawRowById(from, id);
    const change: PendingChange = {
      ...given,
      origin: deps.newId(),
      about: aboutRow(table, read(table, given.id) ?? {}, read, userId, deps.language()),
      ...(isRemoval(given) && { knownUntil: this.core.knownUntil(given.timestamp) }),
      ...(userId && {
        healthConsentEpochs: deps.health.snapshot(userId, table),
        healthActorId: userId,
      }),
    };
    const entry = ledger.get(table, change.id);
    // A conflict doesn't block pulls of its row: that one can be restored from the recycle bin.
    const isMissing = entry !== null && isMissingTemplateEntry(entry) && !isConflictEntry(entry);
    const isRestored = isMissing && isExplicitRestore(change);
    if (isMissing && change.operation === 'update' && !isRestored) {
      this.editMissingTemplate(entry, change, after);
      return;
    }
    if (isMissing && change.operation === 'delete') this.forgetMissingTemplate(entry, after);
    else if (entry && !isConflictEntry(entry)) this.takeBack(entry, after);
    else if (entry) this.parking.forgetRetyped(entry, change, after);
    const kept = userId ? this.takeKeptChanges(userId, change.id) : [];
    const live = outbox.get(change.id);
    const queued = outbox.fold(this.revives(live, change) ? asRestore(change) : change);
    if (!queued && live) this.core.withdraw(live);
    if (change.operation !== 'delete') this.adopt(kept, after);
    // The deletion had hidden the edits that come back with the template.
    if (isRestored) this.showAgain(change.id, after);
    trailSave(this.core, change, live, queued, after);
  }

  /**
   * Work that a forced sign-out put aside may still be waiting to be restored, as after a full
   * disk. Restored after this edit has been sent, it would take the edit back.
   */
  private takeKeptChanges(userId: string, id: string): readonly PendingChange[] {
    const { store, table } = this.core;
    const taken: PendingChange[] = [];
    store.filterKeptRowsFor(userId, (source, row) => {
      if (source !== PENDING_CHANGES || row.table_name !== table) return row;
      const changes = queuedChanges(row).flatMap((each) => (isPendingChange(each) ? [each] : []));
      taken.push(...changes.filter((change) => change.id === id));
      return withoutChanges(row, (change) => change.id === id).row;
    });
    return taken;
  }

  /**
   * Whether the user edits a row whose deletion still waits: a pull must have brought the row
   * back, and the user has kept it.
   */
  private revives(live: PendingChange | undefined, change: PendingChange): boolean {
    if (!isDeletedHere(live) || change.operation !== 'update') return false;
    return !this.core.store.getRawRowById(this.core.table, change.id)?.deleted_at;
  }

  /** Belongs after the edit itself, which takes back what is parked of the row. */
  parkClash(lost: PendingChange, after: AfterCommit): void {
    const entry = this.core.ledger.get(lost.table, lost.id);
    // Only a missing template is still parked, and its copy will be the user's own.
    if (entry && !isConflictEntry(entry)) this.editMissingTemplate(entry, lost, after);
    else this.parking.parkClash(lost, after);
  }

  /** What the user edits again needs no decision any more. */
  takeBack(entry: UnsentEntry, after: AfterCommit): void {
    this.core.ledger.take(entry.table, entry.row_id);
    this.core.outbox.foldUnder(entry.change);
    this.core.ledgerChanged(after);
  }

  /** Puts a parked change back into the outbox, as if it had never been tried. */
  sendAgain(entry: UnsentEntry, after: AfterCommit): void {
    this.takeBack({ ...entry, change: revived(entry.change) }, after);
    this.showAgain(entry.row_id, after);
  }

  /** A template that the server no longer has can't be sent; it waits to be saved as a new one. */
  private editMissingTemplate(entry: UnsentEntry, change: PendingChange, after: AfterCommit): void {
    const folded = foldPendingChange(entry.change, change) ?? entry.change;
    this.core.ledger.put({ ...entry, change: folded, updated_at: change.timestamp });
    this.core.ledgerChanged(after);
  }

  /** Its deletion is sent all the same: somebody may have restored the template since. */
  private forgetMissingTemplate({ row_id: id, table }: UnsentEntry, after: AfterCommit): void {
    this.core.ledger.take(table, id);
    this.core.store.deleteRows(table, [id], false);
    this.core.ledgerChanged(after);
  }

  /**
   * Restores the work kept over a forced sign-out, beneath any newer edits. Returns the number of
   * rows.
   */
  adoptKeptChanges(kept: readonly unknown[]): number {
    return this.core.commit((after) => this.adopt(kept, after));
  }

  /** Restores a parked change that was kept over a forced sign-out, and shows it as before. */
  adoptKeptEntry(entry: UnsentEntry): void {
    this.core.commit((after) => {
      this.parking.putBack(entry, after);
      const held = this.core.ledger.get(entry.table, entry.row_id);
      if (held && !isConflictEntry(held)) this.showAgain(entry.row_id, after, held.change);
    });
  }

  private adopt(kept: readonly unknown[], after: AfterCommit): number {
    const folded = new Map<string, PendingChange>();
    for (const change of kept.filter(isPendingChange)) {
      const older = folded.get(change.id);
      const next = older ? foldPendingChange(older, change) : change;
      if (next) folded.set(change.id, next);
      else folded.delete(change.id);
    }
    for (const change of folded.values()) {
      const current = this.onServerVersion(change, after);
      if (current) this.core.outbox.foldUnder(current);
      this.showAgain(change.id, after);
    }
    return folded.size;
  }

  /** The mirror has been downloaded again since, with what others have stored meanwhile. */
  private onServerVersion(given: PendingChange, after: AfterCommit): PendingChange | null {
    const { outbox, store, table } = this.core;
    const row = store.getRawRowById(table, given.id);
    if (!row || row.deleted_at) return given;
    const change = besideMirror(store, given, row);
    if (!isBased(change)) return change;
    const noted = withVersion(change, { ...row, ...outbox.get(change.id)?.base });
    const step = rebased(noted);
    if (step?.lost) this.parking.parkClash(step.lost, after);
    if (step) this.core.figuresJoined(after, change.id, step.shown);
    return step ? step.change : noted;
  }

  /** The mirror may have been downloaded again since, without an edit that the user has made. */
  showAgain(id: string, after: AfterCommit, parked?: PendingChange): void {
    const { outbox, store, table } = this.core;
    const live = outbox.get(id) ?? parked;
    if (!live) return;
    const row = store.getRawRowById(table, id);
    // The cursor is already past this row: if this change turns out to have arrived earlier, only a
    // full download shows the row's current state.
    const shown = typeof row?.updated_at === 'string' ? row.updated_at : undefined;
    const heldBack = latest(live.heldBack, latest(this.core.pulledUpTo(), shown));
    if (heldBack && !isBased(live) && live !== parked) outbox.put({ ...live, heldBack });
    if (isDeletedHere(live)) {
      if (row && !row.deleted_at) store.deleteRows(table, [id], true);
    } else if (row ? isBased(live) || !isLater(row.updated_at, live.timestamp) : isNewRow(live)) {
      store.storeRows(table, [{ ...row, ...waitingFields(live), id }]);
    }
    this.core.rowChanged(after, id);
  }

  /** Follows a purge of this computer: each change is replaced or, for null, dropped. */
  revise(revised: (change: PendingChange) => PendingChange | null): void {
    const { core } = this;
    const news = core.outbox.all().flatMap((change) => {
      const left = revised(change);
      return left === change ? [] : [{ id: change.id, left }];
    });
    if (news.length === 0) return;
    core.commit(() => {
      for (const { id, left } of news) {
        if (left) core.outbox.put(left);
        else core.outbox.remove(id);
      }
    });
  }
}

const isNewRow = ({ operation, earlier }: PendingChange): boolean =>
  operation === 'insert' || earlier?.operation === 'insert';

/**
 * Resets a parked change for resending. After a definite rejection it needs a new key, or the
 * server would replay the rejection; otherwise the key has to stay, since the change may have
 * arrived.
 */
function revived(change: PendingChange): PendingChange {
  const { lastError, firstFailedAt: _, ...rest } = change;
  const fresh = { ...rest, retryCount: 0, fkWaitCount: 0 };
  return isDefinite(lastError) ? renewedKey(fresh) : fresh;
}

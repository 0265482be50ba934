import { followingColumns, mergeField, wholeColumns } from '@shared/sdk/merge-rows';
import { joinedColumnsOf } from '@shared/sdk/schema/tables';
import type { MirrorRow } from '../../persistence/sdk-storage';
import { basisOf, isBased } from './change/document-edits';
import { isDeletedHere, waitingFields } from './change/pending-change';
import { withoutMarks } from './change/row-marks';
import { reapplyStamp } from './change/stamps';
import type { ChangeQueue } from './change-queue';
import {
  conflictFieldsOf,
  isConflictEntry,
  isMissingTemplateEntry,
  type UnsentEntry,
} from './queues/unsent-ledger';
import type { Reconciler } from './reconcile';
import type { SideWrites } from './side-writes';
import type { AfterCommit, TableCore } from './table-core';

/** What the user can decide about a parked change. */
export class UnsentActions {
  constructor(
    private readonly core: TableCore,
    private readonly queue: ChangeQueue,
    private readonly reconciler: Reconciler,
    private readonly side: SideWrites,
    private readonly push: () => void,
  ) {}

  /** Sends a parked change again. False when nothing is parked for the row. */
  async resendUnsent(rowId: string): Promise<boolean> {
    const entry = this.core.ledger.get(this.core.table, rowId);
    if (!entry) return false;
    if (isMissingTemplateEntry(entry)) return this.saveMissingTemplateAsCopy(rowId) !== null;
    if (isConflictEntry(entry)) return this.reapplyConflict(entry);
    this.decide((after) => this.queue.sendAgain(entry, after));
    return true;
  }

  /** Puts the user's own fields on top of the version that had won, or deletes that one. */
  async reapplyConflict(entry: UnsentEntry): Promise<boolean> {
    const { account, ledger, store, table } = this.core;
    const { row_id: id } = entry;
    const stored = store.getRawRowById(table, id);
    // Gone for good, it is refused like any other deleted row, and the user gets the words back.
    const row = stored ?? { id, deleted_at: entry.parked_at };
    const isDeletion = entry.change.operation === 'delete';
    if (isDeletion) this.core.assertIntent(row);
    this.decide((after) => {
      ledger.take(table, id);
      if (isDeletion && !row.deleted_at) account.getOfflineRepo(table).writes.delete(id);
      // It may only not be fetched yet.
      const change = { ...entry.change, overtaken: undefined };
      if (isDeletion && !stored) this.queue.sendAgain({ ...entry, change }, after);
      if (isDeletion) this.core.figuresMoved(after, id);
      else this.updateAgain(entry, row, after);
      this.core.rowChanged(after, id);
      this.core.ledgerChanged(after);
    });
    return true;
  }

  private updateAgain(entry: UnsentEntry, row: MirrorRow, after: AfterCommit): void {
    const { deps, outbox, store, table } = this.core;
    // An edit on top of a row that its user has deleted since would bring it back.
    if (isDeletedHere(outbox.get(entry.row_id))) return;
    const fields = fieldsAgain(entry, row);
    if (Object.keys(fields).length === 0) return;
    fields.updated_at = reapplyStamp(deps.serverNow(), entry.server_updated_at, row.updated_at);
    const next = { ...row, ...fields };
    this.core.assertIntent(next);
    const change = this.core.change(entry.row_id, 'update');
    const edit = { before: withoutMarks(row), change: fields };
    const storeOthers = this.side.othersOf(edit, change, after);
    store.storeRows(table, [next]);
    this.core.figuresJoined(after, entry.row_id, fields);
    this.queue.queueChange({ ...change, ...basisOf(row, fields), data: fields }, after);
    storeOthers();
  }

  /**
   * Saves a template that the server no longer has under a new identity: a row that was deleted
   * there is never brought back. Returns the new id.
   */
  saveMissingTemplateAsCopy(rowId: string): string | null {
    const { account, deps, ledger, store, table } = this.core;
    const entry = ledger.get(table, rowId);
    const userId = account.getUserId();
    const companyId = account.getEffectiveTenantId();
    if (!entry || !isMissingTemplateEntry(entry) || this.core.isDisposed()) return null;
    // A pull may have brought the deletion, but the deleted row still has what wasn't edited here.
    // After a sign-out the mirror may not hold it at all.
    const row = store.getRawRowById(table, rowId) ?? entry.row;
    if (!userId || !companyId || !row) return null;

    const now = this.core.stampText();
    // Should a pull have changed the row meanwhile, the user's own edits still count.
    const { sync_version: _, ...fields } = withoutMarks({ ...row, ...entry.change.data });
    const copy = {
      ...fields,
      id: deps.newId(),
      company_id: companyId,
      created_by: userId,
      created_at: now,
      updated_at: now,
      deleted_at: null,
    };
    this.decide((after) => {
      store.storeRows(table, [copy]);
      this.queue.queueChange(
        { ...this.core.change(copy.id, 'insert'), data: copy, keepOnTerminalReject: true },
        after,
      );
      ledger.take(table, rowId);
      this.removeTemplate(rowId, after);
      this.core.rowChanged(after, copy.id);
      this.core.ledgerChanged(after);
    });
    return copy.id;
  }

  /** Discards a parked change; only now does the local row go back to the server's. */
  discardUnsent(rowId: string): boolean {
    const { ledger, table } = this.core;
    const entry = ledger.get(table, rowId);
    if (!entry) return false;
    const { change } = entry;
    if (change.compensatingInsertDelete && this.core.isDisposed()) return false;
    this.core.commit((after) => {
      ledger.take(table, rowId);
      this.core.ledgerChanged(after);
      if (isConflictEntry(entry)) return;
      if (isMissingTemplateEntry(entry)) {
        this.removeTemplate(rowId, after);
      } else if (change.operation === 'delete' && change.compensatingInsertDelete) {
        this.discardCompensation(rowId, after);
      } else {
        // Along with the edits that a deletion had made needless.
        const discarded = { ...change, data: undefined, earlier: undefined };
        this.reconciler.reconcileTerminalFailure(discarded, after);
        const parts = this.reconciler.endPartsOf(change);
        this.reconciler.noteDropped([change, ...parts], 'unsent_discarded');
      }
    });
    return true;
  }

  private removeTemplate(rowId: string, after: AfterCommit): void {
    this.core.store.deleteRows(this.core.table, [rowId], false);
    // Somebody may have restored it on the server since.
    this.reconciler.requestCanonicalReconcile(after);
    this.core.rowChanged(after, rowId);
  }

  private discardCompensation(rowId: string, after: AfterCommit): void {
    const { outbox, store, table } = this.core;
    const deleted = store.getRawRowById(table, rowId)?.deleted_at;
    if (deleted && !outbox.get(rowId)) store.deleteRows(table, [rowId], false);
    this.reconciler.requestCanonicalReconcile(after);
    this.core.rowChanged(after, rowId);
  }

  /** A decision to send goes out at once, regardless of the table's backoff. */
  private decide(work: (after: AfterCommit) => void): void {
    const { deps, table } = this.core;
    this.core.commit(work);
    deps.backoff.noteRowSuccess(table);
    this.push();
  }
}

/** What the user had wanted, on top of the row as it is now. */
export function fieldsAgain(
  { table, change, conflict_fields: names = conflictFieldsOf(change) }: UnsentEntry,
  row: MirrorRow,
): MirrorRow {
  const wanted = waitingFields(change);
  const whole = wholeColumns(table, wanted, row);
  const reapplied = (name: string): unknown =>
    isBased(change) && !whole.includes(name)
      ? mergeField(table, name, [wanted[name], change.base[name], row[name]], 'own')
      : wanted[name];
  const edited = names.filter((name) => Object.hasOwn(wanted, name));
  const fields = Object.fromEntries(edited.map((name) => [name, reapplied(name)]));
  // Somebody has deleted what the user had created or brought back.
  if (wanted.deleted_at === null && row.deleted_at) fields.deleted_at = null;
  if (joinedColumnsOf(table).some((name) => Object.hasOwn(fields, name)))
    for (const name of followingColumns(table)) fields[name] = null;
  return fields;
}

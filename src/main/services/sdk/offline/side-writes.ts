import { textOrNull } from '@shared/core/guards';
import { addDays } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { pastRowId } from '@shared/days/past-rows';
import { asksOtherwise, pastCopyOf } from '@shared/sdk/past-copies';
import type { MirrorRow } from '../../persistence/sdk-storage';
import { isLater } from '../../persistence/store/instants';
import { BEFORE_ANY_VERSION, basisOf, isBased } from './change/document-edits';
import { isSwitchedOn, type PendingChange, waitingBase } from './change/pending-change';
import { parentOf } from './change/row-defaults';
import { withoutMarks } from './change/row-marks';
import { stampAfter } from './change/stamps';
import type { ChangeQueue } from './change-queue';
import { type EditRules, type Identified, momentOf, type RowEdit } from './edits/edit-rules';
import { editRulesOf } from './edits/rules-by-table';
import type { AfterCommit, TableCore } from './table-core';

/** By which plans, habits and questionnaires are closed and opened again. */
const SWITCHES = ['is_active', 'archived_at', 'status'];

/** The rows that are stored with an edited one or replaced by it, and its past. */
export class SideWrites {
  private readonly rules: EditRules;

  constructor(
    private readonly core: TableCore,
    private readonly queue: ChangeQueue,
  ) {
    this.rules = editRulesOf(core.table);
  }

  /** Deletes what the server's consent to a new row replaces. */
  deleteReplaced(row: MirrorRow): void {
    const { account, table } = this.core;
    const others = this.rules.replaced?.(row, momentOf(this.core)) ?? [];
    for (const { id } of others) account.getOfflineRepo(table).writes.delete(id);
  }

  /**
   * The rows of the table that are stored with an edited one, and the past of them all. Call it before
   * that one is stored, and the result once it is queued: it has to be sent first.
   */
  othersOf(edit: RowEdit, change: PendingChange, after: AfterCommit): () => void {
    const { id, timestamp } = change;
    const { outbox, store, table } = this.core;
    const others = this.rules.others?.(id, edit, momentOf(this.core, timestamp)) ?? [];
    const edited = store.getRawRowById(table, id);
    if (edited) this.keepPast(edited, { ...edited, ...edit.change, updated_at: timestamp });
    return () => {
      for (const other of others) this.storeOther(other, timestamp, after);
      const live = outbox.get(id);
      if (!live || !this.rules.others || !edit.change.is_active) return;
      const ids = [...others, { id }].flatMap(({ id: old }) => [
        old,
        ...(outbox.get(old)?.switchedOff ?? []),
      ]);
      const switchedOff = [...new Set(ids)].filter((old) => old !== id);
      outbox.put({ ...live, switchedOff });
    };
  }

  /**
   * What was switched off for a row is switched off on the server once that has the row. Within its
   * contract it has done so itself, and a colleague may have gone back to one since, which then stays on.
   * An answer without the server's stamp leaves the time at which the row was made here.
   */
  releaseSwitchedOff(change: PendingChange, stamp = change.data?.updated_at): void {
    const { data, id: next, switchedOff = [] } = change;
    const { outbox, store, table } = this.core;
    const contract = store.getRawRowById(table, next)?.client_contract_id;
    for (const id of data?.is_active ? switchedOff : []) {
      const [live, row] = [outbox.get(id), store.getRawRowById(table, id)];
      if (!isBased(live) || live.data.is_active !== false) continue;
      const isElsewhere = row !== null && (!contract || row.client_contract_id !== contract);
      // By the server's stamp: an edit on its way, on which this one is based, has one of this computer.
      const is_active =
        !isElsewhere &&
        live.base.is_active === true &&
        isLater(waitingBase(live).updated_at, stamp);
      const base = { ...live.base, is_active: false };
      const theirs = { base: { ...base, updated_at: BEFORE_ANY_VERSION }, theirs: live.base };
      if (!isElsewhere) outbox.put({ ...live, base, ...(is_active && theirs) });
      // Until now the client's phone has asked for what it was before.
      if (row) this.keepPast({ ...row, ...live.base }, { ...row, is_active, updated_at: stamp });
    }
  }

  /** What was switched off for another row is on again if the server refuses that one. */
  restoreSwitchedOff(change: PendingChange, after: AfterCommit): void {
    const { ledger, outbox, store, table } = this.core;
    const isThere = (id: string) => {
      // After a forced sign-out, the edit that switched it off may be here before its row.
      const isKnown = store.getRawRowById(table, id) !== null;
      const isLive = isKnown ? store.getRowById(table, id) !== null : isBased(outbox.get(id));
      // What is parked as new is nobody's plan yet.
      return isLive && ledger.get(table, id)?.operation !== 'insert';
    };
    const id = isSwitchedOn(change) && change.switchedOff?.find(isThere);
    const former = id && { id, is_active: true };
    if (former && !store.getRowById(table, former.id)?.is_active)
      this.storeOther(former, change.timestamp, after);
  }

  private storeOther({ id, ...fields }: Identified, timestamp: string, after: AfterCommit): void {
    const { store, table } = this.core;
    // As stored: what consent withholds from the rules must not be lost with it.
    const stored = store.getRawRowById(table, id);
    const updated_at = stampAfter(timestamp, stored?.updated_at);
    const data = { ...fields, updated_at };
    if (stored) {
      this.keepPast(stored, { ...stored, ...data });
      store.storeRows(table, [{ ...stored, ...data }]);
    }
    const change = this.core.change(id, 'update', updated_at);
    this.queue.queueChange({ ...change, ...basisOf(stored ?? {}, fields), data }, after);
    this.core.rowChanged(after, id);
  }

  /**
   * Keeps what a row has asked its client for until now, where that changes. Only in the mirror: for
   * others it would be a deleted row like any other.
   */
  keepPast(stored: MirrorRow, next: MirrorRow): void {
    const { store, table } = this.core;
    const row = withoutMarks(stored);
    const id = String(row.id);
    const asKept = (each: MirrorRow) => ({ ...(this.rules.kept?.(each) ?? each), id });
    const [kept, changed] = [asKept(row), asKept(next)];
    if (!asksOtherwise(table, kept, changed)) return;
    const parent = parentOf(table, row, (from, key) => store.getRowById(from, key));
    if (parent?.is_template) return;
    const moment = momentOf(this.core, String(next.updated_at));
    const { today, zone } = moment.calendarOf(row);
    const isDone = this.rules.isDoneToday?.(row, moment, next);
    const until = this.rules.keptUntil?.(row, moment) ?? (isDone ? today : addDays(today, -1));
    // What was made today has no past, unless it is switched: later edits move the stamp that tells when.
    const begun = dayKeyInZone(textOrNull(row.created_at), zone);
    const isSwitched = SWITCHES.some((name) => row[name] !== next[name]);
    if (!isSwitched && begun && begun > until) return;
    const past = pastCopyOf(table, kept, changed, { until, now: moment.now });
    // What was in force today is kept already if it has changed today, after the client had done it.
    const isKept = [until, today].some((day) => store.getRawRowById(table, pastRowId(id, day)));
    if (past && !isKept) store.storeRows(table, [past]);
  }
}

import type { MirrorRow } from '../../persistence/sdk-storage';
import { isLater } from '../../persistence/store/instants';
import { BEFORE_ANY_VERSION, isBased } from './change/document-edits';
import { isSwitchedOn, type PendingChange, waitingBase } from './change/pending-change';
import { momentOf } from './edits/edit-rules';
import { editRulesOf } from './edits/rules-by-table';
import type { PastKeeper } from './past-keeper';
import type { SideWrites } from './side-writes';
import type { AfterCommit, TableCore } from './table-core';

/** What becomes of the rows that another one replaces, once the server has answered. */
export class Takeover {
  constructor(
    private readonly core: TableCore,
    private readonly side: SideWrites,
    private readonly past: PastKeeper,
  ) {}

  /** Deletes what the server's consent to a new row replaces. */
  deleteReplaced(row: MirrorRow): void {
    const { account, table } = this.core;
    const others = editRulesOf(table).replaced?.(row, momentOf(this.core)) ?? [];
    for (const { id } of others) account.getOfflineRepo(table).writes.delete(id);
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
      if (row)
        this.past.keepPast({ ...row, ...live.base }, { ...row, is_active, updated_at: stamp });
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
    const switchedOff = isSwitchedOn(change) ? (change.switchedOff ?? []).filter(isThere) : [];
    const moment = momentOf(this.core, change.timestamp);
    const fields = { is_active: true };
    const restored = new Set<string>();
    for (const id of switchedOff) {
      const before = store.getRowById(table, id);
      const others = editRulesOf(table).others?.(id, { before, change: fields }, moment) ?? [];
      // The first of those that replace each other: contracts that run at the same time have one each.
      if (restored.size > 0 && (!before || others.some((other) => restored.has(other.id))))
        continue;
      restored.add(id);
      if (!before?.is_active) this.side.storeOther({ id, ...fields }, change.timestamp, after);
    }
  }
}

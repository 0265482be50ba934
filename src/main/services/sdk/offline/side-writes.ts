import { textOrNull } from '@shared/core/guards';
import { addDays } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { pastRowId } from '@shared/days/past-rows';
import { asksOtherwise, pastCopyOf } from '@shared/sdk/past-copies';
import type { MirrorRow } from '../../persistence/sdk-storage';
import type { ChangeQueue } from './change-queue';
import { basisOf } from './document-edits';
import { type EditRules, momentOf, type RowEdit } from './edits/edit-rules';
import { editRulesOf } from './edits/rules-by-table';
import type { PendingChange } from './pending-change';
import { parentOf } from './row-defaults';
import { withoutMarks } from './row-marks';
import { stampAfter } from './stamps';
import type { AfterCommit, TableCore } from './table-core';

/** The rows that are stored or deleted with an edited one, and its past. */
export class SideWrites {
  private readonly rules: EditRules;

  constructor(
    private readonly core: TableCore,
    private readonly queue: ChangeQueue,
  ) {
    this.rules = editRulesOf(core.table);
  }

  /** Deletes what goes with the row, or what the server's consent to a new one replaces. */
  async deleteOthers(rule: 'deleted' | 'replaced', row: MirrorRow): Promise<void> {
    const others = this.rules[rule]?.(row, momentOf(this.core));
    if (!others?.rows.length) return;
    const repo = this.core.account.getOfflineRepo(others.table);
    for (const { id } of others.rows) await repo.delete(id);
  }

  /** The rows of the table that are stored with an edited one. */
  storeOthers(edit: RowEdit, { id, timestamp }: PendingChange, after: AfterCommit): void {
    const { store, table } = this.core;
    const others = this.rules.others?.(id, edit, momentOf(this.core, timestamp)) ?? [];
    for (const given of [{ ...edit.change, id }, ...others]) {
      const stored = store.getRawRowById(table, given.id);
      if (stored) this.keepPast(stored, { ...stored, ...given, updated_at: timestamp });
    }
    for (const given of others) {
      const { id, ...fields } = given;
      // As stored: what consent withholds from the rules must not be lost with it.
      const stored = store.getRawRowById(table, id);
      const updated_at = stampAfter(timestamp, stored?.updated_at);
      const row = { ...stored, ...given, updated_at };
      store.storeRows(table, [row]);
      this.queue.queueChange(
        stored
          ? {
              ...this.core.change(id, 'update', updated_at),
              ...basisOf(stored, fields),
              data: { ...fields, updated_at },
            }
          : {
              ...this.core.change(id, 'insert', updated_at),
              data: row,
              ...('deleted_at' in given && { deleteAfterInsert: true }),
            },
        after,
      );
      this.core.rowChanged(after, id);
    }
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
    if (row.is_active === next.is_active && begun && begun > until) return;
    const past = pastCopyOf(table, kept, changed, { until, now: moment.now });
    // What was in force today is kept already if it has changed today, after the client had done it.
    const isKept = [until, today].some((day) => store.getRawRowById(table, pastRowId(id, day)));
    if (past && !isKept) store.storeRows(table, [past]);
  }
}

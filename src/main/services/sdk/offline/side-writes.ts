import { textOrNull } from '@shared/core/guards';
import { addDays } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { pastRowId } from '@shared/days/past-rows';
import { asksOtherwise, pastCopyOf } from '@shared/sdk/past-copies';
import type { MirrorRow } from '../../persistence/sdk-storage';
import type { ChangeQueue } from './change-queue';
import { basisOf } from './document-edits';
import { type EditRules, type Moment, momentOf, type RowEdit } from './edits/edit-rules';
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
    private readonly push: () => void,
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
    const moment = momentOf(this.core, timestamp);
    const others = this.rules.others?.(id, edit, moment) ?? [];
    const pasts = [{ ...edit.change, id }, ...others].flatMap((each) =>
      this.pastOf(this.core.store.getRawRowById(this.core.table, each.id), each, moment),
    );
    this.storeBeside([...pasts, ...others], timestamp, after);
  }

  /** For a row that somebody has changed elsewhere. */
  keepPast(before: MirrorRow, row: MirrorRow, after: AfterCommit): void {
    const timestamp = String(row.updated_at);
    const past = this.pastOf(before, row, momentOf(this.core, timestamp));
    this.storeBeside(past, timestamp, after);
    if (past.length > 0) after.once('push', this.push);
  }

  private storeBeside(
    rows: readonly { readonly id: string }[],
    timestamp: string,
    after: AfterCommit,
  ): void {
    const { store, table } = this.core;
    for (const given of rows) {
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

  /** What the row has asked its client for until now, where the edit changes that. */
  private pastOf(
    stored: MirrorRow | null,
    change: object,
    moment: Moment,
  ): readonly { readonly id: string }[] {
    const { store, table } = this.core;
    const row = withoutMarks(stored ?? {});
    const edited = { ...row, ...change };
    if (!stored || !asksOtherwise(table, row, edited)) return [];
    const parent = parentOf(table, row, (from, key) => store.getRowById(from, key));
    if (parent?.is_template) return [];
    const id = String(row.id);
    const { today, zone } = moment.calendarOf(row);
    const isDone = this.rules.isDoneToday?.(row, moment, edited);
    const until = this.rules.keptUntil?.(row, moment) ?? (isDone ? today : addDays(today, -1));
    // What was made today has no past, unless it is switched: later edits move the stamp that tells when.
    const begun = dayKeyInZone(textOrNull(row.created_at), zone);
    if (row.is_active === edited.is_active && begun && begun > until) return [];
    const [kept, next] = [row, edited].map((each) => this.rules.kept?.(each) ?? each);
    const past = pastCopyOf(table, { ...kept, id }, { ...next }, { until, now: moment.now });
    // What was in force today is kept already if it has changed today, after the client had done it.
    const isKept = [until, today].some((day) => store.getRawRowById(table, pastRowId(id, day)));
    return past && !isKept ? [past] : [];
  }
}

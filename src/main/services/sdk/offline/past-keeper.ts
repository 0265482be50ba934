import { textOrNull } from '@shared/core/guards';
import { addDays } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { pastRowId } from '@shared/days/past-rows';
import { asksOtherwise, pastCopyOf } from '@shared/sdk/past-copies';
import type { MirrorRow } from '../../persistence/sdk-storage';
import { parentOf } from './change/row-defaults';
import { withoutMarks } from './change/row-marks';
import { type EditRules, momentOf } from './edits/edit-rules';
import { editRulesOf } from './edits/rules-by-table';
import type { TableCore } from './table-core';

/** What clients were asked for on the days that are over, whatever their rows say by now. */
export class PastKeeper {
  private readonly rules: EditRules;

  constructor(private readonly core: TableCore) {
    this.rules = editRulesOf(core.table);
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
    // What was made today has no past.
    const begun = dayKeyInZone(textOrNull(row.created_at), zone);
    if (begun && begun > until) return;
    const past = pastCopyOf(table, kept, changed, { until, now: moment.now });
    // What was in force today is kept already if it has changed today, after the client had done it.
    const isKept = [until, today].some((day) => store.getRawRowById(table, pastRowId(id, day)));
    if (past && !isKept) store.storeRows(table, [past]);
  }
}

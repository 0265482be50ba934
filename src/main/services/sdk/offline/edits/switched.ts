import { dateOnly } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';
import type { EditRules } from './edit-rules';

/** For what is switched off and on again. */
export const switched = <Row extends TableRow<'habits'> | TableRow<'supplement_plans'>>(
  isOn: (row: Row) => boolean,
): Required<Pick<EditRules<Row>, 'completed' | 'kept'>> => ({
  /** What runs again has no end in the past. */
  completed({ before, change }, { calendarOf }) {
    if (!before || isOn(before) || !isOn({ ...before, ...change })) return change;
    const hasEnded = (dateOnly(before.end_date) ?? '9') < calendarOf(before).today;
    return { archived_at: null, ...(hasEnded && { end_date: null }), ...change };
  },
  /** The copy gets a stamp of its own, which no longer tells since when the row was off. */
  kept: (row) => (isOn(row) ? row : { ...row, archived_at: row.archived_at ?? row.updated_at }),
});

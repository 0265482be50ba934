import { addDays, dateOnly, daysBetween, earlierDay, laterDay } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';
import { parseSpecificDates } from '@shared/supplements/schedule';
import { type Moment, type RowEdit, rulesOf } from './edit-rules';

/** The workouts on fixed dates, which count from the plan's first day, as those of a rule do. */
function withStart({ before, change }: RowEdit<TableRow<'workout_plans'>>, { reader }: Moment) {
  const [start, next] = [dateOnly(before?.start_date), dateOnly(change.start_date)];
  const days = start && next && !before?.archived_at ? daysBetween(start, next) : 0;
  const workouts = days ? reader.rows('workouts', { where: { workout_plan_id: before?.id } }) : [];
  const rows = workouts.flatMap(({ id, specific_dates }) => {
    const dates = Array.from(parseSpecificDates(specific_dates), (day) => addDays(day, days));
    return dates.length > 0 ? { id, specific_dates: dates } : [];
  });
  return { days, rows };
}

export const workoutPlans = rulesOf<'workout_plans'>({
  moved: (edit, moment) => ({ table: 'workouts', rows: withStart(edit, moment).rows }),
  completed(edit, moment) {
    const { before, change, isDraft } = edit;
    const { now, calendarOf } = moment;
    if (!before) return isDraft ? change : { ...change, published_at: change.published_at ?? now };
    const { today } = calendarOf(before);
    const [end, archived] = [dateOnly(before.end_date), dateOnly(before.archived_at)];
    // Phones look at `archived_at` only where there is no end: a plan that is prolonged runs again.
    if ('end_date' in change) {
      const isProlonged = archived && (dateOnly(change.end_date) ?? today) >= today;
      return isProlonged ? { archived_at: null, ...change } : change;
    }
    if (change.archived_at === undefined) {
      const { days, rows } = withStart(edit, moment);
      if (!end) return change;
      const end_date = addDays(end, days);
      // Also the other way: a start that is put right takes back what the wrong one has put off.
      const isAtEnd = (day: string) =>
        laterDay(day, addDays(day, -days)) > earlierDay(end, end_date);
      const isMoved = rows.some(({ specific_dates }) => specific_dates.some(isAtEnd));
      return isMoved ? { ...change, end_date } : change;
    }
    if (change.archived_at) return end && end > today ? { ...change, end_date: today } : change;
    return end && archived && end <= archived ? { ...change, end_date: null } : change;
  },
});

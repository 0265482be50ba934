import { dateOnly, laterDay } from '@shared/days/civil-day';
import { asksOtherwise } from '@shared/sdk/past-copies';
import type { TableRow } from '@shared/sdk/table-row';
import { doseTimes } from '@shared/supplements/schedule';
import { rulesOf } from './edit-rules';

const isOn = ({ is_active, archived_at }: TableRow<'habits'>) =>
  is_active !== false && !archived_at;

export const habits = rulesOf<'habits'>({
  /** What runs again has no end in the past, and nobody has missed what is new. */
  completed({ before, change }, { calendarOf }) {
    if (!before) {
      const start_date = laterDay(dateOnly(change.start_date) ?? '', calendarOf(change).today);
      return { ...change, start_date };
    }
    if (isOn(before) || !isOn({ ...before, ...change })) return change;
    const hasEnded = (dateOnly(before.end_date) ?? '9') < calendarOf(before).today;
    return { archived_at: null, ...(hasEnded && { end_date: null }), ...change };
  },
  /** On a day that stays due, its times may change at once, though not to fewer than were met. */
  isDoneToday(habit, { reader, calendarOf }, { scheduled_times, ...next }) {
    const { today: scheduled_date } = calendarOf(habit);
    const where = { habit_id: habit.id, scheduled_date, status: 'completed' };
    const done = reader.count('habit_completions', { where });
    return (
      done > 0 &&
      (done > doseTimes(scheduled_times).length ||
        asksOtherwise('habits', { ...habit, scheduled_times: null }, next))
    );
  },
});

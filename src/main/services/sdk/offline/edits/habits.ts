import { dateOnly, laterDay } from '@shared/days/civil-day';
import { earliestStart } from '@shared/habits/habit-days';
import { parseStringList } from '@shared/habits/vocabulary';
import { asksOtherwise } from '@shared/sdk/past-copies';
import type { TableRow } from '@shared/sdk/table-row';
import { rulesOf } from './edit-rules';

const isOn = ({ is_active, archived_at }: TableRow<'habits'>) =>
  is_active !== false && !archived_at;

export const habits = rulesOf<'habits'>({
  /** What runs again has no end in the past, and nobody has missed what they hadn't been given yet. */
  completed({ before, change: given }, { calendarOf }) {
    const { today, zone } = calendarOf(before ?? given);
    const first = dateOnly(given.start_date) ?? '';
    if (!before) return { ...given, start_date: laterDay(first, today) };
    const earliest = earliestStart(before.start_date, before.created_at, zone);
    const change = { ...given, ...(first && { start_date: laterDay(first, earliest) }) };
    if (isOn(before) || !isOn({ ...before, ...change })) return change;
    const hasEnded = (dateOnly(before.end_date) ?? '9') < today;
    return { archived_at: null, ...(hasEnded && { end_date: null }), ...change };
  },
  /** On a day that stays due, its times may change at once, though not to fewer than were met. */
  isDoneToday(habit, { reader, calendarOf }, { scheduled_times, ...next }) {
    const { today: scheduled_date } = calendarOf(habit);
    const where = { habit_id: habit.id, scheduled_date, status: 'completed' };
    const done = reader.count('habit_completions', { where });
    return (
      done > 0 &&
      (done > Math.max(1, parseStringList(scheduled_times).length) ||
        asksOtherwise('habits', { ...habit, scheduled_times: null }, next))
    );
  },
});

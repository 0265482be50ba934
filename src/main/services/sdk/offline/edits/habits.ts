import { dateOnly } from '@shared/days/civil-day';
import { rulesOf } from './edit-rules';

interface Switches {
  readonly is_active?: boolean | null;
  readonly archived_at?: string | null;
}

const isOn = ({ is_active, archived_at }: Switches) => is_active !== false && !archived_at;

export const habits = rulesOf<'habits'>({
  /** One that is switched on again has no end in the past. */
  completed({ before, change }, { calendarOf }) {
    if (!before || isOn(before) || !isOn({ ...before, ...change })) return change;
    const hasEnded = (dateOnly(before.end_date) ?? '9') < calendarOf(before).today;
    return { ...(hasEnded && { end_date: null }), ...change };
  },
  isDoneToday(habit, { reader, calendarOf }) {
    const { today: scheduled_date } = calendarOf(habit);
    const where = { habit_id: habit.id, scheduled_date, status: 'completed' };
    return reader.count('habit_completions', { where }) > 0;
  },
  /** The copy gets a stamp of its own, which no longer tells since when the habit was off. */
  kept: (habit) =>
    isOn(habit) ? habit : { ...habit, archived_at: habit.archived_at ?? habit.updated_at },
});

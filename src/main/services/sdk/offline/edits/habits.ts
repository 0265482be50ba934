import { rulesOf } from './edit-rules';
import { switched } from './switched';

export const habits = rulesOf<'habits'>({
  ...switched(({ is_active, archived_at }) => is_active !== false && !archived_at),
  isDoneToday(habit, { reader, calendarOf }) {
    const { today: scheduled_date } = calendarOf(habit);
    const where = { habit_id: habit.id, scheduled_date, status: 'completed' };
    return reader.count('habit_completions', { where }) > 0;
  },
});

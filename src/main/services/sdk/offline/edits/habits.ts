import { asksOtherwise } from '@shared/sdk/past-copies';
import { doseTimes } from '@shared/supplements/schedule';
import { rulesOf } from './edit-rules';
import { switched } from './switched';

export const habits = rulesOf<'habits'>({
  ...switched(({ is_active, archived_at }) => is_active !== false && !archived_at),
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

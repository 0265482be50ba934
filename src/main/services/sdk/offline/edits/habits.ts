import { isCurrentFormOf } from '@shared/days/past-rows';
import { habitChanges, pastHabitToKeep } from '@shared/habits/habit-changes';
import { rulesOf } from './edit-rules';

export const habits = rulesOf<'habits'>({
  completed({ before, change }, { calendarOf }) {
    if (!before) return change;
    const { today, zone } = calendarOf(before);
    return habitChanges(before, change, today, zone);
  },
  others(_id, { before, change }, { reader, now, calendarOf }) {
    if (!before || change.deleted_at) return [];
    const siblings = reader.rows('habits', { where: { user_id: before.user_id } });
    const past = pastHabitToKeep(before, change, siblings, { now, ...calendarOf(before) });
    return past ? [past] : [];
  },
  deleted({ id, user_id }, { reader }) {
    const siblings = reader.rows('habits', { where: { user_id } });
    return { table: 'habits', rows: siblings.filter((past) => isCurrentFormOf(id, past.id)) };
  },
});

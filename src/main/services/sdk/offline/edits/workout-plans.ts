import { dateOnly } from '@shared/days/civil-day';
import { rulesOf } from './edit-rules';

export const workoutPlans = rulesOf<'workout_plans'>({
  completed({ before, change, isDraft }, { now, calendarOf }) {
    if (!before) return isDraft ? change : { ...change, published_at: change.published_at ?? now };
    const { today } = calendarOf(before);
    const [end, archived] = [dateOnly(before.end_date), dateOnly(before.archived_at)];
    // Phones look at `archived_at` only where there is no end: a plan that is prolonged runs again.
    if ('end_date' in change) {
      const isProlonged = archived && (dateOnly(change.end_date) ?? today) >= today;
      return isProlonged ? { archived_at: null, ...change } : change;
    }
    if (change.archived_at === undefined) return change;
    if (change.archived_at) return end && end > today ? { ...change, end_date: today } : change;
    return end && archived && end <= archived ? { ...change, end_date: null } : change;
  },
});

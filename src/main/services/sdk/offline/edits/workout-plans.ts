import { dateOnly } from '@shared/days/civil-day';
import { rulesOf } from './edit-rules';

export const workoutPlans = rulesOf<'workout_plans'>({
  completed({ before, change: given, isDraft }, { now, calendarOf }) {
    if (!before) return isDraft ? given : { ...given, published_at: given.published_at ?? now };
    // What an assistant has prepared is shown from its approval on, which may be a day later.
    const since = given.published_at && { published_at: before.published_at ?? now };
    const change = { ...given, ...since };
    // Another program has archived it or switched it off: a plan that is prolonged runs again.
    const isOn = !before.archived_at && before.is_active !== false;
    if (isOn || !('end_date' in change)) return change;
    const { today } = calendarOf(before);
    const isProlonged = (dateOnly(change.end_date) ?? today) >= today;
    return isProlonged ? { archived_at: null, is_active: true, ...change } : change;
  },
});

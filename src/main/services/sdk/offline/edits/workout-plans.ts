import { dateOnly } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { agreedEnd } from './agreed-end';
import { rulesOf } from './edit-rules';

export const workoutPlans = rulesOf<'workout_plans'>({
  completed({ before, change: given, isDraft }, { now, reader, calendarOf }) {
    if (!before) return isDraft ? given : { ...given, published_at: given.published_at ?? now };
    // What an assistant has prepared holds from its approval on, which may be a day later.
    const since = (column: 'published_at' | 'archived_at') =>
      given[column] && { [column]: before[column] ?? now };
    const change = { ...given, ...since('published_at'), ...since('archived_at') };
    const { today, zone } = calendarOf(before);
    const [end, archived] = [dateOnly(before.end_date), dayKeyInZone(before.archived_at, zone)];
    // Phones look at `archived_at` only where there is no end: a plan that is prolonged runs again.
    if ('end_date' in change) {
      const isProlonged = archived && (dateOnly(change.end_date) ?? today) >= today;
      return isProlonged ? { archived_at: null, ...change } : change;
    }
    if (change.archived_at === undefined) return change;
    if (change.archived_at) return end && end > today ? { ...change, end_date: today } : change;
    if (!end || !archived || end > archived) return change;
    const where = { user_id: before.user_id ?? null };
    const plans = reader.rows('workout_plans', { where, withPast: true });
    return { ...change, end_date: agreedEnd(plans, before, (plan) => !plan.archived_at, today) };
  },
});

import { dateOnly, earlierDay } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { isPlanOpen } from '@shared/supplements/schedule';
import { agreedEnd } from './agreed-end';
import { rulesOf } from './edit-rules';

export const supplementPlans = rulesOf<'supplement_plans'>({
  /**
   * Phones go by the end date first, whatever the status says. Without one they ask for a closed plan until
   * its stamp, which every edit moves.
   */
  completed({ before, change }, moment) {
    if (!before) return { assigned_at: moment.now, ...change };
    const { today, zone } = moment.calendarOf(before);
    const end = dateOnly(before.end_date);
    const [wasOpen, isOpen] = [before, { ...before, ...change }].map(isPlanOpen);
    if (isOpen && !wasOpen) {
      const where = { user_id: before.user_id };
      const plans = moment.reader.rows('supplement_plans', { where, withPast: true });
      return {
        archived_at: null,
        ...(end && end <= today && { end_date: agreedEnd(plans, before, isPlanOpen, today) }),
        ...change,
      };
    }
    const { end_date, ...others } = change;
    if (isOpen || end_date) return change;
    // A closed plan keeps its last day when that is cleared: phones would ask for its doses again.
    if (end) return change.status ? { ...others, end_date: earlierDay(end, today) } : others;
    if (wasOpen || before.archived_at) return others;
    return { ...others, end_date: dayKeyInZone(before.updated_at, zone) };
  },
  /** The day on which a plan is closed is its last, unless it was over before. */
  isDoneToday(plan, { calendarOf }, next) {
    const { today } = calendarOf(plan);
    return isPlanOpen(plan) && !isPlanOpen(next) && (dateOnly(plan.end_date) ?? today) >= today;
  },
});

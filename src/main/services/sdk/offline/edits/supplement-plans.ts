import { dateOnly, earlierDay } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { isPastRow, isSameRow, lastKeptMoment } from '@shared/days/past-rows';
import type { TableRow } from '@shared/sdk/table-row';
import { isPlanOpen } from '@shared/supplements/schedule';
import { type Moment, rulesOf } from './edit-rules';
import { switched } from './switched';

type Plan = TableRow<'supplement_plans'>;

/** The end that was agreed on before the plan was closed, unless it has passed. */
function agreedEnd({ id, user_id }: Plan, { reader }: Moment, today: string): string | null {
  const last = reader
    .rows('supplement_plans', { where: { user_id }, withPast: true })
    .filter((row) => isPastRow(row) && isSameRow(row.id, id) && isPlanOpen(row))
    .sort((a, b) => lastKeptMoment(b).localeCompare(lastKeptMoment(a)))[0];
  const end = dateOnly(last?.end_date);
  return end && end >= today ? end : null;
}

export const supplementPlans = rulesOf<'supplement_plans'>({
  kept: switched<Plan>(isPlanOpen).kept,
  /**
   * Phones go by the end date first, whatever the status says. Without one they ask for a closed plan until
   * its stamp, which every edit moves.
   */
  completed({ before, change }, moment) {
    if (!before) return change;
    const { today, zone } = moment.calendarOf(before);
    const end = dateOnly(before.end_date);
    const [wasOpen, isOpen] = [before, { ...before, ...change }].map(isPlanOpen);
    if (isOpen && !wasOpen) {
      const isOver = end && end <= today;
      return {
        archived_at: null,
        ...(isOver && { end_date: agreedEnd(before, moment, today) }),
        ...change,
      };
    }
    if (isOpen) return change;
    if (end) return change.status ? { end_date: earlierDay(end, today), ...change } : change;
    const isDated = wasOpen || before.archived_at;
    return isDated ? change : { end_date: dayKeyInZone(before.updated_at, zone), ...change };
  },
  /** The day on which a plan is closed is its last. */
  isDoneToday: (plan, _, next) => isPlanOpen(plan) && !isPlanOpen(next),
});

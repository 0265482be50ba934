import { addDays, dateOnly, earlierDay } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { isPastRow, isSameRow, lastKeptMoment } from '@shared/days/past-rows';
import type { TableRow } from '@shared/sdk/table-row';
import { isPlanOpen, isPlanRunning } from '@shared/supplements/schedule';
import { type Moment, rulesOf } from './edit-rules';

/**
 * The end that was agreed on before a plan was closed, unless it has passed: phones go by the end date alone,
 * so the closing day has taken its place.
 */
function agreedEnd(
  { id, user_id }: TableRow<'supplement_plans'>,
  { reader }: Moment,
  today: string,
) {
  const [last] = reader
    .rows('supplement_plans', { where: { user_id }, withPast: true })
    .filter((row) => isPastRow(row) && isSameRow(row.id, id) && isPlanOpen(row))
    .sort((a, b) => lastKeptMoment(b).localeCompare(lastKeptMoment(a)));
  const end = dateOnly(last?.end_date);
  return end && end >= today ? end : null;
}

export const supplementPlans = rulesOf<'supplement_plans'>({
  /**
   * Phones go by the end date first, whatever the status says. Without one they ask for a closed plan until
   * its stamp, which every edit moves, and for one of unknown beginning from that stamp on.
   */
  completed({ before, change: given }, moment) {
    const { today, zone } = moment.calendarOf(before ?? given);
    if (!before) {
      // One that is assigned as closed asks for nothing today.
      const end = earlierDay(dateOnly(given.end_date) ?? today, addDays(today, -1));
      return { assigned_at: moment.now, ...given, ...(!isPlanOpen(given) && { end_date: end }) };
    }
    const isDated = before.start_date || before.assigned_at || given.start_date;
    const change = isDated
      ? given
      : { ...given, start_date: dayKeyInZone(before.updated_at, zone) };
    const end = dateOnly(before.end_date);
    const [wasOpen, isOpen] = [before, { ...before, ...change }].map(isPlanOpen);
    // Also one that is called active, and is over by its dates.
    if (isOpen && 'status' in change && !isPlanRunning(before, today))
      return {
        archived_at: null,
        ...(end && end <= today && { end_date: agreedEnd(before, moment, today) }),
        ...change,
      };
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
    return isPlanRunning(plan, today) && !isPlanOpen(next);
  },
});

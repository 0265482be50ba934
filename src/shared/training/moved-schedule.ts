import { addDays, daysBetween } from '../days/civil-day';
import { movedRule } from '../rrule/rule-text';
import type { RowFields } from '../sdk/table-row';
import { parseSpecificDates } from '../supplements/schedule';
import { planAnchorDay } from './planned-days';

type Plan = Partial<
  RowFields<'workout_plans', 'user_id' | 'start_date' | 'published_at' | 'created_at'>
>;

/** How much later the copy of a plan begins, often for another client. A template has no plan. */
export function daysMoved(
  plan: Plan | null,
  copy: Plan,
  calendarOf: (clientId: Plan['user_id']) => { readonly timezone: string },
): number {
  const [first, start] = [plan, copy].map(
    (each) => each && planAnchorDay(each, calendarOf(each.user_id).timezone),
  );
  return first && start ? daysBetween(first, start) : 0;
}

interface Scheduled {
  readonly rrule?: string | null;
  readonly rrule_string?: string | null;
  readonly specific_dates?: unknown;
}

/** A workout or supplement whose fixed dates and last day are as far from its plan's first day as they were. */
export function movedSchedule<Row extends Scheduled>(row: Row, days: number): Row {
  const dates = Array.from(parseSpecificDates(row.specific_dates), (day) => addDays(day, days));
  return {
    ...row,
    ...(row.rrule && { rrule: movedRule(row.rrule, days) }),
    ...(row.rrule_string && { rrule_string: movedRule(row.rrule_string, days) }),
    ...(dates.length > 0 && { specific_dates: dates }),
  };
}

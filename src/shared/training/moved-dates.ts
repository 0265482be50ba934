import { addDays, daysBetween } from '../days/civil-day';
import type { RowFields } from '../sdk/table-row';
import { parseSpecificDates } from '../supplements/schedule';
import { planAnchorDay } from './planned-days';

type Plan = Partial<
  RowFields<'workout_plans', 'user_id' | 'start_date' | 'published_at' | 'created_at'>
>;

/**
 * The fixed dates of a workout or supplement in a copy of its plan, often for another client: as far
 * from the plan's first day as they were. Those of a template, which has no plan, stay.
 */
export function movedDates(
  dates: unknown,
  plan: Plan | null,
  copy: Plan,
  calendarOf: (clientId: Plan['user_id']) => { readonly timezone: string },
): string[] {
  const [first, start] = [plan, copy].map(
    (each) => each && planAnchorDay(each, calendarOf(each.user_id).timezone),
  );
  const days = first && start ? daysBetween(first, start) : 0;
  return Array.from(parseSpecificDates(dates), (day) => addDays(day, days));
}

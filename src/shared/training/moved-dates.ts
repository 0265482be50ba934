import { addDays, dateOnly, daysBetween } from '../days/civil-day';
import { localDay } from '../days/client-day';
import type { RowFields } from '../sdk/table-row';
import { parseSpecificDates } from '../supplements/schedule';
import { todayLocalKey } from '../text/format-date';

type Plan = Partial<RowFields<'workout_plans', 'start_date' | 'published_at' | 'created_at'>>;

/**
 * The fixed dates of a workout or supplement in a copy of its plan, which begins on `start` or else
 * today: as far from the first day as they were. Those of a template, which has no plan, stay.
 */
export function movedDates(dates: unknown, plan: Plan | null, start: unknown): string[] {
  const first = dateOnly(plan?.start_date) ?? localDay(plan?.published_at ?? plan?.created_at);
  const days = first ? daysBetween(first, dateOnly(start) ?? todayLocalKey()) : 0;
  return Array.from(parseSpecificDates(dates), (day) => addDays(day, days));
}

import { addDays, daysBetween, eachDay, laterDay } from '../days/civil-day';
import { addedLater } from '../days/client-day';
import { movedRule } from '../rrule/rule-text';
import type { RowFields } from '../sdk/table-row';
import { parseSpecificDates, supplementItemDueTest } from '../supplements/schedule';
import { planAnchorDay } from './planned-days';

type Plan = Partial<
  RowFields<'workout_plans', 'user_id' | 'start_date' | 'published_at' | 'created_at'>
>;

type CalendarOf = (clientId: Plan['user_id']) => { readonly timezone: string };

/** How much later the copy of a plan begins, often for another client. A template has no plan. */
export function daysMoved(plan: Plan | null, copy: Plan, calendarOf: CalendarOf): number {
  const [first, start] = [plan, copy].map(
    (each) => each && planAnchorDay(each, calendarOf(each.user_id).timezone),
  );
  return first && start ? daysBetween(first, start) : 0;
}

/** By how much all that is in a plan moves with its start: nothing once it has begun, as no hidden one has. */
export function daysPutOff(
  before: Plan,
  after: Plan,
  calendar: { readonly today: string; readonly timezone: string },
  isHidden: boolean,
): number {
  const firstDays = [before, after].map((plan) => planAnchorDay(plan, calendar.timezone) ?? '');
  const hasBegun = !isHidden && firstDays.some((day) => day < calendar.today);
  return hasBegun ? 0 : daysMoved(before, after, () => calendar);
}

type Part = Scheduled & Pick<Plan, 'created_at'>;

/** By how many days something was first due later because it was added to a running plan. */
function daysLate({ created_at, rrule, rrule_string }: Part, plan: Plan, timezone: string): number {
  const first = planAnchorDay(plan, timezone);
  const added = addedLater(created_at, plan.created_at, timezone);
  if (!first || !added) return 0;
  const isDue = supplementItemDueTest({ rruleString: rrule ?? rrule_string }, first);
  const dueFrom = (day: string) => eachDay(day, addDays(day, 31)).find(isDue) ?? day;
  return daysBetween(dueFrom(first), dueFrom(laterDay(first, added)));
}

interface Scheduled {
  readonly rrule?: string | null;
  readonly rrule_string?: string | null;
  readonly specific_dates?: unknown;
}

interface Moved {
  readonly rrule?: string;
  readonly rrule_string?: string;
  readonly specific_dates?: string[];
}

/**
 * What changes of a workout or supplement when its plan begins later: its fixed dates and its last day stay
 * as far from the first one as they were.
 */
export function movedSchedule(row: Scheduled, days: number, late = 0): Moved {
  const dates = Array.from(parseSpecificDates(row.specific_dates), (day) => addDays(day, days));
  const rules = (['rrule', 'rrule_string'] as const).flatMap((column) => {
    const rule = row[column] ?? '';
    const moved = movedRule(rule, days - late);
    return moved === rule ? [] : [[column, moved]];
  });
  return { ...Object.fromEntries(rules), ...(dates.length > 0 && { specific_dates: dates }) };
}

/**
 * Tells when a workout or supplement is due in a copy of its plan. What was added later begins with the others
 * there, and must not go on for longer than it did: a week of 20 g would become two months.
 */
export function scheduleInCopy(plan: Plan | null, copy: Plan, calendarOf: CalendarOf) {
  const days = daysMoved(plan, copy, calendarOf);
  return (part: Part): Moved =>
    movedSchedule(part, days, plan ? daysLate(part, plan, calendarOf(plan.user_id).timezone) : 0);
}

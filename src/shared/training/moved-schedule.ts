import { addDays, daysBetween } from '../days/civil-day';
import { addedLater } from '../days/client-day';
import { movedRule } from '../rrule/rule-days';
import type { RowFields } from '../sdk/table-row';
import { parseSpecificDates } from '../supplements/schedule';
import { type PlanOrigin, planAnchorDay } from './planned-days';

type Plan = PlanOrigin & RowFields<'workout_plans', 'user_id'>;

type CalendarOf = (clientId: Plan['user_id']) => { readonly timezone: string };

/** How much later the copy of a plan begins, often for another client. */
export function daysMoved(plan: Plan, copy: Plan, calendarOf: CalendarOf): number {
  const [first, start] = [plan, copy].map((each) =>
    planAnchorDay(each, calendarOf(each.user_id).timezone),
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
 * What changes of a workout or supplement when the first day of its plan moves: its fixed dates stay as far from
 * that one as they were, and its rule is due as often. What was added to a running plan is due `since` then.
 */
export function movedSchedule(row: Scheduled, first: string, days: number, since = first): Moved {
  const dates = Array.from(parseSpecificDates(row.specific_dates), (day) => addDays(day, days));
  const rules = (['rrule', 'rrule_string'] as const).flatMap((column) => {
    const rule = row[column] ?? '';
    const moved = movedRule(rule, first, days, since);
    return moved === rule ? [] : [[column, moved]];
  });
  return { ...Object.fromEntries(rules), ...(dates.length > 0 && { specific_dates: dates }) };
}

/**
 * Tells when a workout or supplement is due in a copy of its plan. What was added later begins with the others
 * there, and must not go on for longer than it did: a week of 20 g would become two months.
 */
export function scheduleInCopy(plan: Plan, copy: Plan, calendarOf: CalendarOf) {
  const days = daysMoved(plan, copy, calendarOf);
  const { timezone } = calendarOf(plan.user_id);
  const first = planAnchorDay(plan, timezone);
  return (part: Scheduled & Pick<Plan, 'created_at'>): Moved => {
    const since = addedLater(part.created_at, plan.created_at, timezone);
    return first ? movedSchedule(part, first, days, since ?? first) : {};
  };
}

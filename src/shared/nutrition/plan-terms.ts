/** The days on which a nutrition plan is in force: those of its dates, while it is switched on. */
import { jsonRecord } from '../core/json-column';
import { addDays, dateOnly, earlierDay } from '../days/civil-day';
import { coversDay, type DayTerm, overlap } from '../days/day-term';
import { pausesOf } from './earlier-plan';

export interface NutritionPlanRow {
  readonly id: string;
  readonly data?: unknown;
  readonly start_date?: string | null | undefined;
  readonly end_date?: string | null | undefined;
  readonly is_active?: boolean | null | undefined;
  readonly is_template?: boolean | null | undefined;
  readonly archived_at?: string | null | undefined;
  readonly created_at?: string | null | undefined;
  readonly updated_at?: string | null | undefined;
  readonly deleted_at?: string | null | undefined;
}

/** A plan as any application may have stored it. */
export type StoredPlan = {
  readonly [Column in keyof NutritionPlanRow]?: unknown;
};

export const planCoversDay = (
  { start_date, end_date }: Pick<StoredPlan, 'start_date' | 'end_date'>,
  day: string,
): boolean => coversDay({ from: dateOnly(start_date), to: dateOnly(end_date) }, day);

/**
 * The first day on which a plan that was switched off isn't in force; it may still come. Other
 * applications store no such day: there the plan was off after its last change.
 */
export const offFrom = ({ is_active, archived_at, updated_at }: StoredPlan): string | null =>
  is_active === false ? (dateOnly(archived_at) ?? dateOnly(updated_at)) : null;

/** An instant that everybody reads as this day, wherever they are. */
export const instantOf = (day: string): string => `${day}T00:00:00.000Z`;

/** What switches a plan off from that day. */
export const offFromDay = (day: string) => ({ is_active: false, archived_at: instantOf(day) });

/** Whether a plan runs or is to run, as far as it depends on the switch and not on its dates. */
export function isSwitchedOn(plan: StoredPlan, today: string): boolean {
  const off = offFrom(plan);
  return plan.is_active === true || (off !== null && today < off);
}

/** The last day of a plan as far as it is known. */
export function lastSwitchedOnDay(plan: StoredPlan): string | null {
  const [end, off] = [dateOnly(plan.end_date), offFrom(plan)];
  const last = off && addDays(off, -1);
  return end && last ? earlierDay(end, last) : (end ?? last);
}

function outerTerm(plan: StoredPlan): DayTerm | null {
  const { start_date, is_active } = plan;
  // Switching a plan on gives it a start, so an inactive one without a start is a draft.
  const isDraft = is_active === false && !start_date;
  if (isDraft || plan.deleted_at || plan.is_template) return null;
  const from = dateOnly(start_date) ?? dateOnly(plan.created_at);
  return overlap({ from, to: null }, { from: null, to: lastSwitchedOnDay(plan) });
}

export const isPlanInForce = (plan: StoredPlan, day: string): boolean =>
  coversDay(outerTerm(plan), day) &&
  !pausesOf(jsonRecord(plan.data)).some((pause) => coversDay(pause, day));

const without = (term: DayTerm, { from, to }: DayTerm): DayTerm[] =>
  [
    from && overlap(term, { from: null, to: addDays(from, -1) }),
    to && overlap(term, { from: addDays(to, 1), to: null }),
  ].flatMap((rest) => rest || []);

/** The same days as terms, oldest first. */
export function planTerms(plan: StoredPlan): DayTerm[] {
  const term = outerTerm(plan);
  return pausesOf(jsonRecord(plan.data)).reduce(
    (terms, pause) => terms.flatMap((each) => without(each, pause)),
    term ? [term] : [],
  );
}

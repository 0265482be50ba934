/** The days on which nutrition plans are in force. */
import { textOrNull } from '../core/guards';
import { addDays, dateOnly } from '../days/civil-day';
import { dayKeyInZone, type Zone } from '../days/client-day';
import { coversDay, type DayTerm, overlap } from '../days/day-term';
import { formsOf } from '../days/past-rows';

/** As any application may have stored it. */
export interface NutritionPlanRow {
  readonly id: string;
  readonly data?: unknown;
  readonly start_date?: unknown;
  readonly end_date?: unknown;
  readonly is_active?: unknown;
  readonly is_template?: unknown;
  readonly archived_at?: unknown;
  readonly created_at?: unknown;
  readonly updated_at?: unknown;
  readonly deleted_at?: unknown;
}

type PlanFields = Omit<NutritionPlanRow, 'id'>;

export const planCoversDay = (
  { start_date, end_date }: Pick<PlanFields, 'start_date' | 'end_date'>,
  day: string,
): boolean => coversDay({ from: dateOnly(start_date), to: dateOnly(end_date) }, day);

/**
 * Whether a plan waits for its first day. Phones go by `is_active` alone, so it gets that only then. One
 * that was changed since has been in force, and another application has switched it off.
 */
export function isPreparedAhead(plan: PlanFields, zone: Zone = 'UTC'): boolean {
  const start = dateOnly(plan.start_date);
  const changed = dayKeyInZone(textOrNull(plan.updated_at), zone) ?? '';
  return plan.is_active === false && !plan.archived_at && start !== null && changed < start;
}

/** The days on which a plan is in force, as its row stands; null when there are none. */
export function planTerm(plan: PlanFields): DayTerm | null {
  const [start, changed] = [dateOnly(plan.start_date), dateOnly(plan.updated_at)];
  const from = start ?? dateOnly(plan.created_at);
  const agreed = overlap({ from, to: null }, { from: null, to: dateOnly(plan.end_date) });
  if (plan.is_active !== false || isPreparedAhead(plan)) return agreed;
  // Whatever is switched off here leaves a copy for the days before, and a draft has none.
  if (!start || !changed || plan.archived_at) return null;
  return overlap(agreed, { from: null, to: addDays(changed, -1) });
}

/** Whether a plan is still to begin. */
export const isUpcoming = (plan: PlanFields, today: string): boolean =>
  today < (dateOnly(plan.start_date) ?? '') &&
  (plan.is_active === true || !plan.archived_at) &&
  !plan.deleted_at;

interface PlanForm {
  readonly plan: NutritionPlanRow;
  /** The plan as it was on these days, or as it is. */
  readonly form: NutritionPlanRow;
  readonly term: DayTerm;
}

/** A calendar asks the same plans about each of its days. */
const known = new WeakMap<readonly NutritionPlanRow[], readonly PlanForm[]>();

/** Every form that plans have had, with the days on which it was in force. */
export function formsInForce(plans: readonly NutritionPlanRow[]): readonly PlanForm[] {
  const forms =
    known.get(plans) ??
    formsOf(plans).flatMap(({ form, held, current: plan }) => {
      const term = overlap(planTerm(form), held);
      return plan && term && !plan.is_template ? [{ plan, form, term }] : [];
    });
  known.set(plans, forms);
  return forms;
}

/** The days on which nutrition plans are in force. */
import { addDays, dateOnly } from '../days/civil-day';
import { coversDay, type DayTerm, overlap } from '../days/day-term';
import { formsOf } from '../days/past-rows';
import { isWaiting } from './waiting-plan';

/** As any application may have stored it. */
export interface NutritionPlanRow {
  readonly id: string;
  readonly client_contract_id?: unknown;
  readonly data?: unknown;
  readonly start_date?: unknown;
  readonly end_date?: unknown;
  readonly is_active?: unknown;
  readonly is_template?: unknown;
  readonly activity_allowance_mode?: unknown;
  readonly activity_allowance_percent?: unknown;
  readonly created_at?: unknown;
  readonly updated_at?: unknown;
  readonly deleted_at?: unknown;
}

type PlanFields = Omit<NutritionPlanRow, 'id'>;

const agreedTerm = ({ start_date, end_date, created_at }: PlanFields): DayTerm | null =>
  overlap(
    { from: dateOnly(start_date) ?? dateOnly(created_at), to: null },
    { from: null, to: dateOnly(end_date) },
  );

export const planCoversDay = (
  { start_date, end_date }: Pick<PlanFields, 'start_date' | 'end_date'>,
  day: string,
): boolean => coversDay({ from: dateOnly(start_date), to: dateOnly(end_date) }, day);

/** The days on which a plan is in force; null when there are none, as for a draft. */
export const planTerm = ({ is_active = true, ...plan }: PlanFields) =>
  is_active || isWaiting(plan) ? agreedTerm(plan) : null;

/**
 * A plan that is off, and of which nothing earlier is kept, was switched off before it came here, or is a
 * draft. Nothing tells which, so it only counts until its last change, where no other plan does. By the
 * client's clock, that may have been the day before.
 */
function termBefore(plan: PlanFields): DayTerm | null {
  const agreed = plan.start_date ? agreedTerm(plan) : null;
  const [made, changed] = [dateOnly(plan.created_at), dateOnly(plan.updated_at)];
  // One that was noted down when it was over has always been off, and tells by its dates when it held.
  if (made && agreed?.to && agreed.to < made) return agreed;
  const last = changed && addDays(changed, -2);
  const wasBrief = made && last && last < made;
  return wasBrief ? null : overlap(agreed, { from: null, to: last });
}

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
  const forms = known.get(plans) ?? readForms(plans);
  known.set(plans, forms);
  return forms;
}

function readForms(plans: readonly NutritionPlanRow[]): PlanForm[] {
  const beginnings = plans
    .flatMap((plan) =>
      !plan.deleted_at && isWaiting(plan) ? (dateOnly(plan.start_date) ?? []) : [],
    )
    .sort();
  return formsOf(plans).flatMap(({ form, held, current: plan }) => {
    const agreed = overlap(planTerm(form) ?? (held.from ? null : termBefore(form)), held);
    // A plan that begins switches the others off for good, also if it is for a week only.
    const next = beginnings.find((day) => day > (agreed?.from ?? ''));
    const term = overlap(agreed, { from: null, to: next ? addDays(next, -1) : null });
    return plan && term && !plan.is_template ? [{ plan, form, term }] : [];
  });
}

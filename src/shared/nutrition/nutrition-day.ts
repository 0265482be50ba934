/** The one rule for a client's targets on a day, so that every screen shows the same number. */
import type { ContractFields } from '../contracts/contract-life';
import { compareText } from '../core/compare-text';
import { asRecord, isFiniteNumber, textOrNull } from '../core/guards';
import { jsonRecord } from '../core/json-column';
import { clamp } from '../core/numbers';
import { dateOnly, laterDay } from '../days/civil-day';
import { coversDay } from '../days/day-term';
import { latestUpdated } from '../days/latest-updated';
import { formOnDay } from '../days/past-rows';
import { type ActiveEnergy, withActivity } from './activity-allowance';
import { plansBeside } from './contract-plans';
import { applyDayTemplate, MAX_DAY_TARGET, readDayTemplate } from './day-template';
import { type MacroTargetKey, type MacroTargets, numbersOf } from './macro-targets';
import { resolveDailyTargets, toDateKey } from './plan-data';
import { formsInForce, type NutritionPlanRow, planCoversDay, planTerm } from './plan-terms';

/** A row of `day_overrides` whose feature is nutrition. */
export interface NutritionOverrideRow {
  readonly override_date?: string | null | undefined;
  readonly mode?: string | null | undefined;
  readonly payload?: unknown;
  readonly updated_at?: string | null | undefined;
}

export interface NutritionDay<Plan = NutritionPlanRow, Override = NutritionOverrideRow> {
  readonly targets: MacroTargets | null;
  /** Also on a skipped day, to show which plan was waived. */
  readonly plan: Plan | null;
  readonly override: Override | null;
  readonly skipped: boolean;
}

/** The order in which phones choose, too. */
const byPrecedence = (a: NutritionPlanRow, b: NutritionPlanRow): number =>
  compareText(dateOnly(b.start_date), dateOnly(a.start_date)) ||
  compareText(textOrNull(b.updated_at), textOrNull(a.updated_at)) ||
  compareText(a.id, b.id);

/** Of the plans that are in force on a day, the one that began last, and what it was then. */
function ownerOf(plans: readonly NutritionPlanRow[], day: string) {
  const forms = formsInForce(plans)
    .filter(({ term }) => coversDay(term, day))
    .sort((a, b) => byPrecedence(a.form, b.form));
  return forms.find(({ form }) => planTerm(form)) ?? forms[0];
}

/** The plan that a client follows on a day. */
export function selectNutritionPlanForDay<Plan extends NutritionPlanRow>(
  plans: readonly Plan[],
  day: string,
): Plan | null {
  const owner = ownerOf(plans, day)?.plan;
  return plans.find((plan) => plan === owner) ?? null;
}

/** The plans that a client has today, one for each running contract, and those that will begin. */
export function standingPlans<Plan extends NutritionPlanRow>(
  plans: readonly Plan[],
  contracts: readonly ContractFields[],
  today: string,
): Plan[] {
  return plans.filter((plan) => {
    const rivals = plansBeside(plans, plan.client_contract_id, contracts, today);
    const nextDay = laterDay(today, dateOnly(plan.start_date) ?? today);
    return selectNutritionPlanForDay(rivals, nextDay) === plan;
  });
}

interface PlannedDay<Plan> extends Pick<NutritionDay<Plan>, 'plan' | 'targets'> {
  /** The plan as it was on that day. */
  readonly form: NutritionPlanRow | null;
}

const targetsOf = (plan: NutritionPlanRow, day: string): MacroTargets | null =>
  resolveDailyTargets(plan.data, day, dateOnly(plan.start_date));

/** The plan that owns a day and its targets, before any override. */
export function dailyTargetsFor<Plan extends NutritionPlanRow>(
  plans: readonly Plan[],
  day: string,
): PlannedDay<Plan> {
  const form = ownerOf(plans, day)?.form ?? null;
  return {
    form,
    plan: selectNutritionPlanForDay(plans, day),
    targets: form ? targetsOf(form, day) : null,
  };
}

/** An inactive plan may be followed for a day, but none outside its dates. */
function swappedDay<Plan extends NutritionPlanRow>(
  plans: readonly Plan[],
  id: unknown,
  day: string,
): PlannedDay<Plan> | null {
  const plan = plans.find((each) => each.id === id && !each.deleted_at && !each.is_template);
  const form = plan && formOnDay(plans, plan.id, day);
  const targets = form && planCoversDay(form, day) && targetsOf(form, day);
  return plan && targets ? { plan, form, targets } : null;
}

const ADJUSTABLE = ['calories', 'protein_g', 'carbs_g', 'fat_g'] as const;

/** Applies the day template of a replace override, then its deltas. */
export function applyNutritionDayPayload(
  base: MacroTargets | null,
  payload: unknown,
): MacroTargets | null {
  const { day_template, adjust } = jsonRecord(payload);
  const template = readDayTemplate(day_template);
  const targets = template ? applyDayTemplate(base, template) : base;
  if (targets === null) return null;
  const adjusted = numbersOf(ADJUSTABLE, (key) => {
    const [current, delta] = [targets[key], asRecord(adjust)[key]];
    if (!isFiniteNumber(current) || !isFiniteNumber(delta)) return null;
    return clamp(Math.round(current + delta), 0, MAX_DAY_TARGET);
  });
  return { ...targets, ...adjusted };
}

/**
 * `swapPlans` are the plans that an override may switch to; a swap that has no targets is ignored.
 * `activeEnergy` raises the targets of a plan that credits activity.
 */
export function resolveNutritionDay<
  Plan extends NutritionPlanRow,
  Override extends NutritionOverrideRow,
>(
  plans: readonly Plan[],
  day: string,
  overrides: readonly Override[] = [],
  swapPlans: readonly Plan[] = plans,
  activeEnergy?: ActiveEnergy,
): NutritionDay<Plan, Override> {
  const resolved = ({ plan, form, targets }: PlannedDay<Plan>) => ({
    plan,
    targets: withActivity(targets, form, activeEnergy?.get(day)),
    skipped: false,
  });
  const base = dailyTargetsFor(plans, day);
  const ofDay = overrides.filter(({ override_date }) => toDateKey(override_date) === day);
  const override = latestUpdated(ofDay) ?? null;
  if (override?.mode === 'skip') return { plan: base.plan, targets: null, override, skipped: true };
  if (override?.mode !== 'replace') return { ...resolved(base), override };

  const payload = jsonRecord(override.payload);
  const planned = swappedDay(swapPlans, payload.nutrition_plan_id, day) ?? base;
  const targets = applyNutritionDayPayload(planned.targets, payload);
  return { ...resolved({ ...planned, targets }), override };
}

/** Looks up one target by day, and resolves each day only once. */
export function makeNutritionTargetResolver(
  plans: readonly NutritionPlanRow[],
  key: MacroTargetKey = 'calories',
  overrides: readonly NutritionOverrideRow[] = [],
  activeEnergy?: ActiveEnergy,
): (day: string) => number | null {
  const known = new Map<string, number | null>();
  return (day) => {
    if (!known.has(day)) {
      const { targets } = resolveNutritionDay(plans, day, overrides, plans, activeEnergy);
      known.set(day, targets?.[key] ?? null);
    }
    return known.get(day) ?? null;
  };
}

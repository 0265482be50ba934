/** The one rule for a client's targets on a day, so that every screen shows the same number. */
import { compareText } from '../core/compare-text';
import { asRecord, isFiniteNumber, textOrNull } from '../core/guards';
import { jsonRecord } from '../core/json-column';
import { clamp } from '../core/numbers';
import { addDays, dateOnly, laterDay } from '../days/civil-day';
import { applyDayTemplate, MAX_DAY_TARGET, readDayTemplate } from './day-template';
import { pausesOf } from './earlier-plan';
import { type MacroTargetKey, type MacroTargets, numbersOf } from './macro-targets';
import { resolveDailyTargets, toDateKey } from './plan-data';
import { isPlanInForce, type NutritionPlanRow, planCoversDay, type StoredPlan } from './plan-terms';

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

/** When a plan that is in force on a day had last been switched on: at its start, or after a pause. */
function beginningOf({ data, start_date }: StoredPlan, day: string): string | null {
  const start = dateOnly(start_date);
  const pause = pausesOf(jsonRecord(data)).findLast(({ to }) => to && to < day);
  return start && pause?.to ? laterDay(start, addDays(pause.to, 1)) : start;
}

/** No order may depend on a later edit, unless there is nothing else to go by. */
const byPrecedence = (day: string) => (a: StoredPlan, b: StoredPlan) =>
  compareText(beginningOf(b, day), beginningOf(a, day)) ||
  compareText(dateOnly(b.start_date), dateOnly(a.start_date)) ||
  compareText(textOrNull(b.created_at), textOrNull(a.created_at)) ||
  compareText(textOrNull(b.updated_at), textOrNull(a.updated_at)) ||
  compareText(textOrNull(a.id), textOrNull(b.id));

/** Of the plans that are in force on a day, the one that began last. */
export const selectNutritionPlanForDay = <Plan extends StoredPlan>(
  plans: readonly Plan[],
  day: string,
): Plan | null =>
  plans.filter((plan) => isPlanInForce(plan, day)).sort(byPrecedence(day))[0] ?? null;

type PlannedDay<Plan> = Pick<NutritionDay<Plan>, 'plan' | 'targets'>;

const targetsOf = (plan: NutritionPlanRow, day: string): MacroTargets | null =>
  resolveDailyTargets(plan.data, day, plan.start_date);

/** The plan that owns a day and its targets, before any override. */
export function dailyTargetsFor<Plan extends NutritionPlanRow>(
  plans: readonly Plan[],
  day: string,
): PlannedDay<Plan> {
  const plan = selectNutritionPlanForDay(plans, day);
  return { plan, targets: plan && targetsOf(plan, day) };
}

/** An inactive plan may be followed for a day, but none outside its dates. */
function swappedDay<Plan extends NutritionPlanRow>(
  plans: readonly Plan[],
  id: unknown,
  day: string,
): PlannedDay<Plan> | null {
  const plan = plans.find((each) => each.id === id && !each.deleted_at && !each.is_template);
  const targets = plan && planCoversDay(plan, day) && targetsOf(plan, day);
  return plan && targets ? { plan, targets } : null;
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

/** What was last changed about a day. */
export const nutritionOverrideOn = <Override extends NutritionOverrideRow>(
  overrides: readonly Override[],
  day: string,
): Override | null =>
  overrides
    .filter(({ override_date }) => toDateKey(override_date) === day)
    .sort((a, b) => compareText(b.updated_at, a.updated_at))[0] ?? null;

/** `swapPlans` are the plans that an override may switch to; a swap that has no targets is ignored. */
export function resolveNutritionDay<
  Plan extends NutritionPlanRow,
  Override extends NutritionOverrideRow,
>(
  plans: readonly Plan[],
  day: string,
  overrides: readonly Override[] = [],
  swapPlans: readonly Plan[] = plans,
): NutritionDay<Plan, Override> {
  const base = dailyTargetsFor(plans, day);
  const override = nutritionOverrideOn(overrides, day);
  if (override?.mode === 'skip') return { plan: base.plan, targets: null, override, skipped: true };
  if (override?.mode !== 'replace') return { ...base, override, skipped: false };

  const payload = jsonRecord(override.payload);
  const { plan, targets } = swappedDay(swapPlans, payload.nutrition_plan_id, day) ?? base;
  return { plan, targets: applyNutritionDayPayload(targets, payload), override, skipped: false };
}

/** Looks up one target by day, and resolves each day only once. */
export function makeNutritionTargetResolver(
  plans: readonly NutritionPlanRow[],
  key: MacroTargetKey = 'calories',
  overrides: readonly NutritionOverrideRow[] = [],
): (day: string) => number | null {
  const known = new Map<string, number | null>();
  return (day) => {
    if (!known.has(day)) {
      known.set(day, resolveNutritionDay(plans, day, overrides).targets?.[key] ?? null);
    }
    return known.get(day) ?? null;
  };
}

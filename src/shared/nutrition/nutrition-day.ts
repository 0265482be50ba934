/** The one rule for a client's targets on a day, so that every screen shows the same number. */
import { compareText } from '../core/compare-text';
import { asRecord, isFiniteNumber } from '../core/guards';
import { jsonRecord } from '../core/json-column';
import { clamp } from '../core/numbers';
import { applyDayTemplate, MAX_DAY_TARGET, readDayTemplate } from './day-template';
import { type MacroTargetKey, type MacroTargets, numbersOf } from './macro-targets';
import { resolveDailyTargets, toDateKey } from './plan-data';

export interface NutritionPlanRow {
  readonly id: string;
  readonly data?: unknown;
  readonly start_date?: string | null | undefined;
  readonly end_date?: string | null | undefined;
  readonly is_active?: boolean | null | undefined;
  readonly is_template?: boolean | null | undefined;
  readonly updated_at?: string | null | undefined;
  readonly deleted_at?: string | null | undefined;
}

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

export const planCoversDay = (
  { start_date, end_date }: Pick<NutritionPlanRow, 'start_date' | 'end_date'>,
  day: string,
): boolean => (toDateKey(start_date) ?? day) <= day && day <= (toDateKey(end_date) ?? day);

const byPrecedence = (a: NutritionPlanRow, b: NutritionPlanRow): number =>
  compareText(toDateKey(b.start_date), toDateKey(a.start_date)) ||
  // Deactivating stamps the replaced plan too, so the stamps can't tell which plan took over.
  Number(b.is_active === true) - Number(a.is_active === true) ||
  compareText(b.updated_at, a.updated_at) ||
  compareText(a.id, b.id);

/** Deactivating stamps a plan, so it was no longer in force after its last change. */
export function wasInactive({ is_active, updated_at }: NutritionPlanRow, day: string): boolean {
  const changed = toDateKey(updated_at);
  return is_active !== true && changed !== null && changed <= day;
}

/**
 * Inactive plans count too: a past day is judged by the plan that was in force then. Where they
 * were inactive already, an active plan goes first, even one that began earlier.
 */
export function selectNutritionPlanForDay<Plan extends NutritionPlanRow>(
  plans: readonly Plan[],
  day: string,
): Plan | null {
  const covering = plans.filter(
    (plan) => !plan.deleted_at && !plan.is_template && planCoversDay(plan, day),
  );
  const hasActive = covering.some(({ is_active }) => is_active);
  const inForce = hasActive ? covering.filter((plan) => !wasInactive(plan, day)) : covering;
  return inForce.sort(byPrecedence)[0] ?? null;
}

/** The plan that owns a day and its targets, before any override. */
export function dailyTargetsFor<Plan extends NutritionPlanRow>(
  plans: readonly Plan[],
  day: string,
): Pick<NutritionDay<Plan>, 'plan' | 'targets'> {
  const plan = selectNutritionPlanForDay(plans, day);
  return { plan, targets: plan && resolveDailyTargets(plan.data, day, plan.start_date) };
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
  const [override = null] = overrides
    .filter(({ override_date }) => toDateKey(override_date) === day)
    .sort((a, b) => compareText(b.updated_at, a.updated_at));
  if (override?.mode === 'skip') return { plan: base.plan, targets: null, override, skipped: true };
  if (override?.mode !== 'replace') return { ...base, override, skipped: false };

  const payload = jsonRecord(override.payload);
  const named = swapPlans.filter(({ id }) => id === payload.nutrition_plan_id);
  const swap = dailyTargetsFor(named, day);
  const { plan, targets } = swap.targets ? swap : base;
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

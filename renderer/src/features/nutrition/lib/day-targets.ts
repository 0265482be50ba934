/** A client's targets and meals by day, for the calendar, the cockpit and the diary. */
import { mean } from '@shared/core/numbers';
import { dateOnly, eachDay } from '@shared/days/civil-day';
import type { ActiveEnergy } from '@shared/nutrition/activity-allowance';
import { MACRO_TARGET_KEYS, type MacroTargets, numbersOf } from '@shared/nutrition/macro-targets';
import {
  type NutritionDay,
  type NutritionOverrideRow,
  resolveNutritionDay,
} from '@shared/nutrition/nutrition-day';
import type { NutritionPlanRow } from '@shared/nutrition/plan-terms';
import type { MealSlot } from './meal-slots';
import { resolveDayMeals } from './plan-data';

export interface DayOverrideLike {
  readonly feature: string;
  readonly overrideDate: string;
  readonly mode: string;
  readonly payload?: unknown;
  readonly updatedAt?: string | null | undefined;
}

export const nutritionOverridesOf = (views: readonly DayOverrideLike[]): NutritionOverrideRow[] =>
  views
    .filter(({ feature }) => feature === 'nutrition')
    .map(({ overrideDate, mode, payload, updatedAt }) => ({
      override_date: overrideDate,
      mode,
      payload,
      updated_at: updatedAt,
    }));

/** The meals of the plan that the client follows on a day, which may be one for that day alone. */
export function mealsFollowedOn(
  plans: readonly NutritionPlanRow[],
  overrides: readonly DayOverrideLike[],
  day: string,
): MealSlot[] {
  const { plan } = resolveNutritionDay(plans, day, nutritionOverridesOf(overrides));
  return plan ? resolveDayMeals(plan.data, day, dateOnly(plan.start_date)) : [];
}

export interface NutritionPlanSplit<Plan> {
  /** May own a day. */
  readonly base: readonly Plan[];
  /** May be switched to by an override. */
  readonly swap: readonly Plan[];
}

/** Inactive plans may own a day, too: those on which they were still in force. */
export const splitNutritionPlans = <Plan extends NutritionPlanRow>(
  plans: readonly Plan[],
): NutritionPlanSplit<Plan> => ({ base: plans, swap: plans });

/** The days from `from` through `to` that have a plan, or targets of their own without one. */
export function resolveNutritionDays<
  Plan extends NutritionPlanRow,
  Override extends NutritionOverrideRow,
>(
  { base, swap }: NutritionPlanSplit<Plan>,
  overrides: readonly Override[],
  from: string,
  to: string,
  activeEnergy?: ActiveEnergy,
): Map<string, NutritionDay<Plan, Override>> {
  return new Map(
    eachDay(from, to)
      .map((day) => [day, resolveNutritionDay(base, day, overrides, swap, activeEnergy)] as const)
      .filter(([, { plan, targets }]) => plan !== null || targets !== null),
  );
}

export interface AverageNutritionTargets {
  readonly targets: MacroTargets | null;
  /** There is a plan, but it gave targets for none of the days. */
  readonly planUnresolved: boolean;
}

/** Each target's mean over the logged days that have it: 0 is none. */
export function averageNutritionTargets(
  { base, swap }: NutritionPlanSplit<NutritionPlanRow>,
  overrides: readonly NutritionOverrideRow[],
  loggedDays: readonly string[],
  activeEnergy?: ActiveEnergy,
): AverageNutritionTargets {
  const days = loggedDays.map((day) =>
    resolveNutritionDay(base, day, overrides, swap, activeEnergy),
  );
  const daily = days.flatMap(({ targets }) => targets ?? []);
  if (daily.length === 0) return { targets: null, planUnresolved: days.some(({ plan }) => plan) };
  const targets = numbersOf(MACRO_TARGET_KEYS, (key) => {
    const average = mean(daily.flatMap((day) => day[key] || []));
    return average === null ? null : Math.round(average);
  });
  return { targets, planUnresolved: false };
}

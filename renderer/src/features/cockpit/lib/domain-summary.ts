/*
 * Sums up a client's food diary by meal slot, by macro and against daily targets, and tells
 * whether there is enough data to judge. Averages are taken over the days with entries, not over
 * the length of the window. Null means that there is nothing to divide by, which keeps it apart
 * from a real 0.
 */
import { nutritionTargetSummary } from '@shared/analytics/nutrition-target-summary';
import { groupBy } from '@shared/core/group-by';
import { percentOf, sum } from '@shared/core/numbers';
import { MEAL_TYPES, normalizeMealType } from '@shared/nutrition/meal-types';
import { entryTotals, type NutritionEntryListItem } from '@/features/nutrition/lib/diary-entries';

/** Civil days, both included. */
export interface DayWindow {
  readonly start: string;
  readonly end: string;
}

type Entry = Pick<
  NutritionEntryListItem,
  'mealType' | 'entryDate' | 'calories' | 'protein_g' | 'carbs_g' | 'fat_g'
>;

/**
 * Timestamps are cut to their day and duplicates merged, so "2026-08-03T00:00:00Z" and
 * "2026-08-03" are one logged day. Entries without a date add none.
 */
export const loggedDaysOf = (entries: readonly Entry[]): string[] =>
  [...new Set(entries.flatMap(({ entryDate }) => entryDate?.slice(0, 10) || []))].sort();

const perDay = (total: number, days: number) => (days > 0 ? Math.round(total / days) : null);

/** In the order of the day; a slot that nobody logged is absent. */
export function mealGroupTotals(entries: readonly Entry[]) {
  const bySlot = groupBy(entries, ({ mealType }) => normalizeMealType(mealType));
  // Includes undated entries, as the slot totals do, so both sides of the share cover the same
  // entries.
  const windowCalories = entryTotals(entries).calories;
  return MEAL_TYPES.flatMap((mealType) => {
    const own = bySlot.get(mealType);
    if (!own) return [];
    const totals = entryTotals(own);
    // Counted for each slot: a lunch logged on 2 days is divided by 2, however many days have a
    // breakfast.
    const loggedDays = loggedDaysOf(own).length;
    return {
      ...totals,
      mealType,
      loggedDays,
      avgCaloriesPerLoggedDay: perDay(totals.calories, loggedDays),
      sharePct: windowCalories > 0 ? percentOf(totals.calories, windowCalories) : null,
    };
  });
}

export type MealGroupTotal = ReturnType<typeof mealGroupTotals>[number];

/** Means over the logged days: a client who logs rarely must not seem to eat too little. */
export function macroWindowSummary(entries: readonly Entry[]) {
  const loggedDays = loggedDaysOf(entries).length;
  // Undated entries would add calories but no day: 1,000 kcal on 2 days plus 1,000 undated would
  // average 1,000 instead of 500.
  const { calories, protein, carbs, fat } = entryTotals(entries.filter((each) => each.entryDate));
  return {
    loggedDays,
    avgCalories: perDay(calories, loggedDays),
    avgProtein: perDay(protein, loggedDays),
    avgCarbs: perDay(carbs, loggedDays),
    avgFat: perDay(fat, loggedDays),
  };
}

type Macro = 'protein_g' | 'carbs_g' | 'fat_g';

/** Each macro against its targets, on the days that state it: a diary of calories alone has no 0 g. */
export function macrosAgainstTargets(
  entries: readonly Entry[],
  targetsOf: (macro: Macro) => (day: string) => number | null | undefined,
) {
  const summaryOf = (macro: Macro) => {
    // Null means not stated, while a stated 0 g stays in and lowers the average.
    const stated = entries.filter((entry) => entry[macro] !== null);
    const byDay = groupBy(stated, ({ entryDate }) => entryDate?.slice(0, 10) ?? '');
    const grams = [...byDay].map(
      ([day, own]) => [day, sum(own.map((entry) => entry[macro] ?? 0))] as const,
    );
    return nutritionTargetSummary(new Map(grams), targetsOf(macro), loggedDaysOf(stated));
  };
  return { protein: summaryOf('protein_g'), carbs: summaryOf('carbs_g'), fat: summaryOf('fat_g') };
}

/**
 * NaN, infinite and negative counts all become 0.
 */
const asCount = (value: number): number => (Number.isFinite(value) ? Math.max(0, value) : 0);

export function dataSufficiency(observed: number, required: number) {
  // With 3 of 7 required, 4 are missing; with 9 of 7, none are, as the gap never goes below 0.
  const [have, need] = [asCount(observed), asCount(required)];
  return { sufficient: have >= need, have, need, missing: Math.max(0, need - have) };
}

export type DataSufficiency = ReturnType<typeof dataSufficiency>;

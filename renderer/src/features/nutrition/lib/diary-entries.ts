/*
 * Turns stored diary rows into list items, groups them by day and adds up their nutrients. The
 * item type is derived from the mapper, so a field added there reaches the totals and the grouping
 * as well.
 */
import { groupBy } from '@shared/core/group-by';
import { finiteOrNull, sum } from '@shared/core/numbers';
import type { TableRow } from '@shared/sdk/table-row';

/**
 * Unusable numbers become null rather than 0, so a list can tell unknown from none; `entryTotals`
 * counts them as 0.
 */
export const toEntryListItem = (row: TableRow<'nutrition_entries'>) => ({
  id: row.id,
  foodName: row.food_name ?? null,
  /** As stored: see `normalizeMealType`. */
  mealType: row.meal_type ?? null,
  planMealId: row.plan_meal_id ?? null,
  entryDate: row.entry_date ?? null,
  entryTime: row.entry_time ?? null,
  calories: finiteOrNull(row.calories),
  protein_g: finiteOrNull(row.protein_g),
  carbs_g: finiteOrNull(row.carbs_g),
  fat_g: finiteOrNull(row.fat_g),
  fiber_g: finiteOrNull(row.fiber_g),
  portionSize: row.portion_size?.toString() ?? null,
  notes: row.notes ?? null,
  source: row.source ?? null,
  isFavorite: row.is_favorite ?? false,
});

export type NutritionEntryListItem = ReturnType<typeof toEntryListItem>;

type Nutrient = 'calories' | 'protein_g' | 'carbs_g' | 'fat_g' | 'fiber_g';

export function entryTotals(entries: readonly Partial<Pick<NutritionEntryListItem, Nutrient>>[]) {
  const total = (nutrient: Nutrient) => sum(entries.map((entry) => entry[nutrient] ?? 0));
  return {
    calories: total('calories'),
    protein: total('protein_g'),
    carbs: total('carbs_g'),
    fat: total('fat_g'),
    fiber: total('fiber_g'),
    entryCount: entries.length,
  };
}

export function diaryDays(entries: readonly NutritionEntryListItem[]) {
  // Cuts a timestamp down to its date. Entries without one share the key `unknown`, so not each
  // key is a date.
  const entriesByDate = groupBy(entries, ({ entryDate }) => entryDate?.slice(0, 10) || 'unknown');
  // Built from the groups, so both maps have the same keys.
  const dailyTotals = new Map([...entriesByDate].map(([day, own]) => [day, entryTotals(own)]));
  return { entriesByDate, dailyTotals };
}

/** Older rows hold a bare number of grams. */
export function formatPortionSize(value: string | number | null | undefined): string | null {
  // "150" becomes "150g" and "12,5" becomes "12,5g", while "1 cup" stays. The number 0 gives "0g",
  // since the emptiness check runs on the text.
  const text = value?.toString().trim();
  if (!text) return null;
  return /^\d+([.,]\d+)?$/.test(text) ? `${text}g` : text;
}

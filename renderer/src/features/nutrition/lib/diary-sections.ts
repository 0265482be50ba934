import { compareText } from '@shared/core/compare-text';
import { groupBy } from '@shared/core/group-by';
import { WIRE_RAW } from '@shared/core/wire-raw';
import { MEAL_TYPES, type MealType, normalizeMealType } from '@shared/nutrition/meal-types';
import type { NutritionEntryListItem } from './diary-entries';
import type { PickedFood } from './food-entries';
import type { MealSlot } from './meal-slots';
import { words } from './meal-type.words';

/** Where a food can be logged: a standard meal, or a meal that only the client's plan has. */
export interface DiaryDestination {
  readonly key: string;
  readonly title: string;
  readonly time: string | null;
  readonly isCustom: boolean;
  readonly mealType: MealType;
  readonly planMealId: string | null;
}

export interface DiarySection extends DiaryDestination {
  readonly entries: readonly NutritionEntryListItem[];
}

const encodeKey = (kind: 'type' | 'plan', value: string | null) => `${kind}:${value}`;

/** What the clients' apps call "other" in German; its English name there is the type's own. */
const OTHER_IN_APPS = 'sonstiges';

/** A plan may have been written in either language, here or in an app. */
function standardTypeOf(meal: MealSlot): MealType | undefined {
  const name = meal.name.trim().toLowerCase();
  if (name === OTHER_IN_APPS) return 'other';
  return MEAL_TYPES.find((type) =>
    [type, ...words.nutrition.mealType[type]].some((label) => label.toLowerCase() === name),
  );
}

/** The standard meals, with the plan's own ones before "other". */
export function diaryDestinations(
  meals: readonly MealSlot[],
  labelOf: (type: MealType) => string,
): DiaryDestination[] {
  const standard = MEAL_TYPES.map((mealType) => ({
    key: encodeKey('type', mealType),
    title: labelOf(mealType),
    time: meals.find((meal) => standardTypeOf(meal) === mealType)?.time ?? null,
    isCustom: false,
    mealType,
    planMealId: null,
  }));
  const custom = meals
    // An id that was made up while reading is one that no entry can point at.
    .filter((meal) => meal[WIRE_RAW]?.id === meal.id && !standardTypeOf(meal))
    .map(({ id, name, time }) => ({
      key: encodeKey('plan', id),
      title: name,
      time: time ?? null,
      isCustom: true,
      mealType: 'other' as const,
      planMealId: id,
    }));
  return [...standard.slice(0, -1), ...custom, ...standard.slice(-1)];
}

/** The destinations that have entries, each in the order of eating. */
export function buildDiaryMealSections(
  entries: readonly NutritionEntryListItem[],
  destinations: readonly DiaryDestination[],
): DiarySection[] {
  const keys = new Set(destinations.map(({ key }) => key));
  const byTime = entries.toSorted((a, b) =>
    compareText(a.entryTime ?? '24:00', b.entryTime ?? '24:00'),
  );
  const groups = groupBy(byTime, ({ planMealId, mealType }) => {
    const custom = encodeKey('plan', planMealId);
    return keys.has(custom) ? custom : encodeKey('type', normalizeMealType(mealType));
  });
  return destinations.flatMap((destination) => {
    const own = groups.get(destination.key);
    return own ? [{ ...destination, entries: own }] : [];
  });
}

/** The columns of a food that a trainer logs for the client. */
export const loggedFoodColumns = (
  food: PickedFood,
  day: string,
  { mealType, planMealId }: DiaryDestination,
) => ({
  entry_date: day,
  meal_type: mealType,
  plan_meal_id: planMealId,
  food_id: food.foodId,
  food_name: food.name,
  barcode: food.barcode ?? null,
  portion_size: `${food.quantity}${food.unit}`,
  ...food.macros,
  source: 'manual',
});

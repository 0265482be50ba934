import type { NutritionDraft } from './editor-draft';
import type { MealSlot } from './meal-slots';

type Meals = readonly MealSlot[];

const idsOf = (meals: Meals) => meals.map(({ id }) => id).join();

/** Meal by meal, unless somebody has added, removed or moved one. */
function rebaseMeals(own: Meals, base: Meals, latest: Meals): Meals {
  if (own === base) return latest;
  if (idsOf(own) !== idsOf(base) || idsOf(latest) !== idsOf(base)) return own;
  return own.map((meal, index) => (meal === base[index] ? (latest[index] ?? meal) : meal));
}

function rebaseDays(
  own: NutritionDraft,
  base: NutritionDraft,
  latest: NutritionDraft,
): Pick<NutritionDraft, 'days' | 'stored'> {
  // Meals of an older format get new ids whenever they are read, so unchanged ones stay as they are.
  if (JSON.stringify(latest.stored) === JSON.stringify(base.stored)) return own;
  const edited = own.days.filter((day) => !base.days.includes(day));
  // An edit of a day that a colleague has removed brings the whole plan back, or it would be lost.
  if (!edited.every(({ key }) => latest.days.some((day) => day.key === key))) return own;
  const days = latest.days.map((day) => {
    const [change, before] = [edited, base.days].map((of) => of.find(({ key }) => key === day.key));
    if (!change || !before) return day;
    return {
      ...day,
      macros: change.macros === before.macros ? day.macros : change.macros,
      meals: rebaseMeals(change.meals, before.meals, day.meals),
      isEdited: true,
    };
  });
  return { days, stored: latest.stored };
}

/**
 * What `own` changed since `base`, on top of what a colleague has stored meanwhile. An edit copies
 * only what it touches, so whatever is still the same object was not edited.
 */
export function rebaseDraft(
  own: NutritionDraft,
  base: NutritionDraft,
  latest: NutritionDraft,
): NutritionDraft {
  const newer = <Key extends keyof NutritionDraft>(key: Key) =>
    own[key] === base[key] ? latest[key] : own[key];
  const { days, stored } = rebaseDays(own, base, latest);
  return {
    mode: own.mode,
    name: newer('name'),
    description: newer('description'),
    category: newer('category'),
    notes: newer('notes'),
    dayTemplates: newer('dayTemplates'),
    days,
    stored,
  };
}

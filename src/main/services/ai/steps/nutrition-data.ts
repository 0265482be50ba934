/*
 * Lays a partial patch over the JSON of a stored nutrition plan, level by level from day to meal
 * to food, and refuses with a German message whatever the plan cannot take. A new plan starts from
 * emptyPlan, whose bare numbered days mergePlanData then fills like those of an existing one. Each
 * level builds new objects, so the stored data stays unchanged for comparison. Once merged, the
 * food ids can be collected and the foods renamed from the catalogue.
 */
import { requireInput } from '@shared/ai/ai-error';
import type { DataPatch, DayPatch, FoodPatch } from '@shared/ai/payloads/nutrition';
import {
  asRecord,
  isFiniteNumber,
  isRecord,
  isText,
  type UnknownRecord,
} from '@shared/core/guards';
import { jsonList, jsonRecord } from '@shared/core/json-column';
import { finiteOrNull } from '@shared/core/numbers';
import {
  amountForBasis,
  BASIS_UNITS,
  basisOf,
  type FoodBasis,
  requantified,
  SNAPSHOT_KEYS,
  snapshotFromBasis,
} from '@shared/nutrition/food-snapshot';
import { numbersOf, TARGET_WIRE_KEYS } from '@shared/nutrition/macro-targets';
import { inTodaysForm } from '@shared/nutrition/plan-data';
import { key } from '../digests';
import { omit, type StepBuilder } from './step-builder';

const SEVEN_DAYS = 'Ein Wochenplan benötigt sieben eindeutige Tage.';
/**
 * Typed as a set of unknown so that a type read from stored JSON can be looked up without a cast.
 */
const WITH_DAYS: ReadonlySet<unknown> = new Set(['weekly-pattern', 'custom-daily']);

type FoodSource = Pick<StepBuilder, 'rowOf'>;

const TARGETS = Object.values(TARGET_WIRE_KEYS);
/** Phones take a zero of these for a target. */
const REMOVABLE = ['fiber', 'sugar', 'salt', 'water'];

/**
 * Entries that are no records drop out here, so the callers can read fields without checking each
 * one.
 */
const listOf = (value: unknown) => jsonList(value).filter(isRecord);
const withId = (list: unknown, id: string) => listOf(list).find((each) => each.id === id);

/**
 * Merged under a food's own basis, so that a nutrient it leaves out counts as 0.
 */
const NO_NUTRIENTS = Object.fromEntries(SNAPSHOT_KEYS.map((name) => [name, 0]));

/**
 * Works out the figures for an amount from the basis alone, so earlier rounding does not add up.
 * With 370 kcal per 100 g, 50 g give 185.
 */
function snapshotOf(basis: FoodBasis, { quantity, unit }: FoodPatch) {
  requireInput(BASIS_UNITS.includes(unit), 'Die Einheit muss g, ml oder serving sein.');
  // Asked for one unit, so the answer depends on the unit and not on the quantity. A serving fails
  // when the basis does not tell its size.
  requireInput(
    amountForBasis(basis, 1, unit) > 0,
    'Für dieses Lebensmittel ist keine Portionsgröße bekannt.',
  );
  return { quantity, unit, ...snapshotFromBasis(basis, quantity, unit) };
}

/**
 * There are three ways: with a reference the food is taken anew from the catalogue; without one,
 * the same unit only scales the stored figures, and another unit needs the stored basis.
 */
async function overlayFood(old: UnknownRecord | undefined, patch: FoodPatch, source: FoodSource) {
  const { id, food_ref, quantity, unit } = patch;
  if (food_ref === undefined) {
    requireInput(old, 'Neue Lebensmittel benötigen eine Katalogreferenz.');
    const { basis } = old;
    // This also serves units such as Stück that no basis can convert: going from 2 to 3 turns 150
    // kcal into 225.
    if (unit === old.unit) {
      const macros = numbersOf(SNAPSHOT_KEYS, (name) => finiteOrNull(old[name]));
      const food = { basis, macros, quantity: old.quantity, unit };
      // With an equal quantity nothing is recalculated, and the stored figures stay exactly as
      // they are.
      return { ...old, quantity, ...(quantity !== old.quantity && requantified(food, quantity)) };
    }
    requireInput(isRecord(basis), 'Ohne Mengenbasis kann die Einheit nicht geändert werden.');
    return { ...old, ...snapshotOf(basisOf(basis), patch) };
  }
  const food = await source.rowOf('food_database', food_ref, 'Wähle ein echtes Lebensmittel.');
  const { brand = null, source: origin = null, barcode = null } = food;
  // Stored with the food, so that a later change of unit can be worked out without the catalogue.
  const basis = { ...NO_NUTRIENTS, ...basisOf(food) };
  // How salmon is fried says nothing about tofu.
  const kept = old?.food_id === key(food) ? old : {};
  const product = { food_id: key(food), brand, source: origin, barcode, basis };
  return { ...kept, id, ...product, ...snapshotOf(basis, patch) };
}

/**
 * The merged record must have calories as soon as the patch names a target; a patch that names
 * none may leave a record without them.
 */
const requireCalories = (patch: object, { calories }: UnknownRecord, targets: readonly string[]) =>
  requireInput(
    isFiniteNumber(calories) || !targets.some((name) => name in patch),
    'Nenne auch calories: Die übrigen Ziele gelten nur mit ihnen.',
  );

/** A list that the patch names replaces the old one; its members keep what the patch leaves out. */
async function overlayDay(old: UnknownRecord, patch: DayPatch, source: FoodSource) {
  // Zeros are removed after the merge, so a patch with water 0 deletes the stored water target.
  const merged: UnknownRecord = { ...old, ...patch };
  const day = omit(
    merged,
    REMOVABLE.filter((name) => merged[name] === 0),
  );
  requireCalories(patch, day, TARGETS);
  requireInput(
    isFiniteNumber(day.calories) || jsonList(day.meals).length > 0,
    'Nenne auch calories oder Mahlzeiten.',
  );
  // The merged day still has its old meals if the patch names none. An empty list gets past this
  // line and clears them, which is why the check above then insists on calories.
  if (!patch.meals) return day;
  const meals: UnknownRecord[] = [];
  for (const meal of patch.meals) {
    const oldMeal = withId(old.meals, meal.id);
    // On another day, one that is to stay would lose its foods.
    requireInput(
      oldMeal || Object.keys(meal).length > 1,
      'Nenne eine bisherige Mahlzeit mit ihrer id, zu einer neuen auch name, foods oder Nährwerte.',
    );
    const foods: UnknownRecord[] = [];
    for (const food of meal.foods ?? [])
      foods.push(await overlayFood(withId(oldMeal?.foods, food.id), food, source));
    // Older meals keep their figures in macros. They move to the top level, where the meal's own
    // fields and then the patch overrule them, and macros is blanked so that no second set of
    // figures remains.
    const kept = { ...asRecord(oldMeal?.macros), ...oldMeal, macros: undefined };
    requireCalories(meal, { ...kept, ...meal }, SNAPSHOT_KEYS);
    // The foods are replaced only if the patch lists some; otherwise those in kept stay.
    meals.push({ name: '', ...kept, ...meal, ...(meal.foods && { foods }) });
  }
  return { ...day, meals };
}

/** A new plan has the days that are said, all at once; later they change, and none is added. */
export function emptyPlan({ type = 'single-day', days = [] }: DataPatch): UnknownRecord {
  // Comparing with 1 to n finds gaps and duplicates alike: of the days 1, 2, 2 the expected 3 is
  // missing.
  const said = new Set(days.map(({ dayNumber }) => dayNumber));
  const numbered = days.map((_, index) => ({ dayNumber: index + 1 }));
  const isWhole = numbered.every(({ dayNumber }) => said.has(dayNumber));
  requireInput(type !== 'weekly-pattern' || (isWhole && days.length === 7), SEVEN_DAYS);
  requireInput(
    type !== 'custom-daily' || days.length > 0,
    'Ein Tagesplan benötigt mindestens einen Tag.',
  );
  requireInput(isWhole, 'Nummeriere die Tage lückenlos ab dayNumber 1.');
  requireInput(
    WITH_DAYS.has(type) || days.length === 0,
    'Nenne auch type: Eigene Tage gibt es mit weekly-pattern oder custom-daily.',
  );
  // Only the numbers are returned. The targets and meals of the days come in when the same patch
  // goes through mergePlanData.
  return { type, ...(days.length > 0 && { days: numbered }) };
}

async function overlayDays<By extends 'dayNumber' | 'date'>(
  old: readonly UnknownRecord[],
  patches: readonly (DayPatch & Record<By, unknown>)[],
  by: By,
  source: FoodSource,
  refusal = 'Diesen Tag hat der Plan nicht. Für ein einzelnes Datum gibt es schedule_change.',
): Promise<UnknownRecord[]> {
  // The list is copied, and each result is written back into it, so a second patch for the same
  // day builds on the first.
  const days = [...old];
  for (const patch of patches) {
    const index = days.findIndex((day) => day[by] === patch[by]);
    const day = days[index];
    requireInput(day, refusal);
    days[index] = await overlayDay(day, patch, source);
  }
  return days;
}

/**
 * The data itself counts as a day, because a single-day plan has its meals at the top level.
 */
const daysOf = (data: UnknownRecord) => [data, ...listOf(data.days), ...listOf(data.overrides)];

export async function mergePlanData(
  stored: UnknownRecord,
  { type: said, days, overrides, ...top }: DataPatch,
  source: FoodSource,
): Promise<UnknownRecord> {
  const type = stored.type ?? 'single-day';
  requireInput(
    !said || said === type,
    'Ein Plan behält seinen type. Lege für einen anderen einen neuen an.',
  );
  const hasDays = WITH_DAYS.has(type);
  // In a plan with days, a target at the top would apply to no day, so only notes may be changed
  // there.
  requireInput(
    !hasDays || Object.keys(top).every((name) => name === 'notes'),
    'In diesem Plan hat jeder Tag seine eigenen Ziele und Mahlzeiten: Nenne sie in days.',
  );
  // An older plan without calories would hide those that it gets.
  const macros = isRecord(stored.macros) && { calories: asRecord(top).calories, ...stored.macros };
  const old = jsonRecord(inTodaysForm({ ...stored, ...(macros && { macros }) }));
  // A weekly pattern is read by position, whatever numbers its days carry.
  const isWeek = type === 'weekly-pattern';
  // A custom plan keeps the numbers it has and falls back on the position. For a plan without days
  // the list is empty, so that every patched day is refused.
  const numbered = listOf(hasDays && old.days).map((day, n) => ({
    ...day,
    dayNumber: isWeek ? n + 1 : (day.dayNumber ?? n + 1),
  }));
  const noDay = isWeek ? SEVEN_DAYS : undefined;
  // The days and overrides come last and replace those of the old data, but only if the patch
  // names them. Otherwise they stay as stored, without the numbers given above.
  return {
    ...(hasDays ? { ...old, ...top } : await overlayDay(old, top, source)),
    ...(days && { days: await overlayDays(numbered, days, 'dayNumber', source, noDay) }),
    ...(overrides && {
      overrides: await overlayDays(listOf(old.overrides), overrides, 'date', source),
    }),
  };
}

export function nutritionFoodIds(data: UnknownRecord): string[] {
  const foods = daysOf(data).flatMap(({ meals }) => listOf(meals).flatMap((m) => listOf(m.foods)));
  const ids = foods.map(({ food_id }) => {
    requireInput(
      isText(food_id) && /^[^\s,]{1,200}$/.test(food_id),
      'Jedes verordnete Lebensmittel muss mit einem vorhandenen Katalogeintrag verknüpft sein.',
    );
    return food_id;
  });
  // Each id occurs once, as the caller compares their count with the number of catalogue rows
  // found.
  return [...new Set(ids)];
}

/**
 * Leaves the parent as it is when the list is missing, so no empty meals or days are added.
 */
const mapList = (parent: UnknownRecord, name: string, map: (each: UnknownRecord) => unknown) =>
  Array.isArray(parent[name]) ? { ...parent, [name]: listOf(parent[name]).map(map) } : parent;

/** Gives every food the name that the catalogue has for it. */
export function canonicalNutritionFoods(
  data: UnknownRecord,
  catalogue: ReadonlyMap<unknown, UnknownRecord>,
): UnknownRecord {
  const named = (food: UnknownRecord) => {
    const known = catalogue.get(food.food_id);
    requireInput(known, 'Das verordnete Lebensmittel ist nicht mehr verfügbar.');
    return { ...food, name: known.name };
  };
  const inDay = (day: UnknownRecord) => mapList(day, 'meals', (m) => mapList(m, 'foods', named));
  // Meals can lie in three places: in the plan itself, in its days and in its overrides.
  return mapList(mapList(inDay(data), 'days', inDay), 'overrides', inDay);
}

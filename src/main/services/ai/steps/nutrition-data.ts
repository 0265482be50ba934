import { requireAi } from '@shared/ai/ai-error';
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
import { ENERGY_MACROS } from '@shared/nutrition/macro-energy';
import { numbersOf, TARGET_WIRE_KEYS } from '@shared/nutrition/macro-targets';
import { inTodaysForm } from '@shared/nutrition/plan-data';
import { key } from '../digests';
import type { StepBuilder } from './step-builder';

const SEVEN_DAYS = 'Ein Wochenplan benötigt sieben eindeutige Tage.';
const WITH_DAYS: ReadonlySet<unknown> = new Set(['weekly-pattern', 'custom-daily']);

type FoodSource = Pick<StepBuilder, 'rowOf'>;

const TARGETS = Object.values(TARGET_WIRE_KEYS);
const MACROS = ENERGY_MACROS.map((name) => TARGET_WIRE_KEYS[name]);

const listOf = (value: unknown) => jsonList(value).filter(isRecord);
const withId = (list: unknown, id: string) => listOf(list).find((each) => each.id === id);

const NO_NUTRIENTS = Object.fromEntries(SNAPSHOT_KEYS.map((name) => [name, 0]));

function snapshotOf(basis: FoodBasis, { quantity, unit }: FoodPatch) {
  requireAi(
    BASIS_UNITS.includes(unit),
    'invalid_input',
    'Die Einheit muss g, ml oder serving sein.',
  );
  requireAi(
    amountForBasis(basis, 1, unit) > 0,
    'invalid_input',
    'Für dieses Lebensmittel ist keine Portionsgröße bekannt.',
  );
  return { quantity, unit, ...snapshotFromBasis(basis, quantity, unit) };
}

async function overlayFood(old: UnknownRecord | undefined, patch: FoodPatch, source: FoodSource) {
  const { id, food_ref, quantity, unit } = patch;
  if (food_ref === undefined) {
    requireAi(old, 'invalid_input', 'Neue Lebensmittel benötigen eine Katalogreferenz.');
    const { basis } = old;
    if (unit === old.unit) {
      const macros = numbersOf(SNAPSHOT_KEYS, (name) => finiteOrNull(old[name]));
      const food = { basis, macros, quantity: old.quantity, unit };
      return { ...old, quantity, ...(quantity !== old.quantity && requantified(food, quantity)) };
    }
    requireAi(
      isRecord(basis),
      'invalid_input',
      'Ohne Mengenbasis kann die Einheit nicht geändert werden.',
    );
    return { ...old, ...snapshotOf(basisOf(basis), patch) };
  }
  const food = await source.rowOf('food_database', food_ref, 'Wähle ein echtes Lebensmittel.');
  const { brand = null, source: origin = null, barcode = null } = food;
  const basis = { ...NO_NUTRIENTS, ...basisOf(food) };
  // How salmon is fried says nothing about tofu.
  const kept = old?.food_id === key(food) ? old : {};
  const product = { food_id: key(food), brand, source: origin, barcode, basis };
  return { ...kept, id, ...product, ...snapshotOf(basis, patch) };
}

/** In the editor, calories follow the macros unless they are typed, too. */
const assertWithCalories = (patch: object, targets: readonly string[], isEmpty = false) =>
  requireAi(
    'calories' in patch || !(isEmpty || targets.some((name) => name in patch)),
    'invalid_input',
    'Nenne auch calories: Die übrigen Ziele gelten nur mit ihnen.',
  );

/** A list that the patch names replaces the old one; its members keep what the patch leaves out. */
async function overlayDay(old: UnknownRecord, patch: DayPatch, source: FoodSource) {
  const day: UnknownRecord = { ...old, ...patch };
  const hasCalories = isFiniteNumber(day.calories);
  // A plan may consist of meals alone.
  const isEmpty = !hasCalories && jsonList(day.meals).length === 0;
  assertWithCalories(patch, hasCalories ? MACROS : TARGETS, isEmpty);
  if (!patch.meals) return day;
  const meals: UnknownRecord[] = [];
  for (const meal of patch.meals) {
    const oldMeal = withId(old.meals, meal.id);
    // By another name, or on another day, one that is to stay would lose its foods.
    requireAi(
      oldMeal || ['foods', ...SNAPSHOT_KEYS].some((n) => n in meal),
      'invalid_input',
      'Nenne eine bisherige Mahlzeit mit ihrer id, zu einer neuen auch foods oder Nährwerte.',
    );
    assertWithCalories(meal, SNAPSHOT_KEYS);
    const foods: UnknownRecord[] = [];
    for (const food of meal.foods ?? [])
      foods.push(await overlayFood(withId(oldMeal?.foods, food.id), food, source));
    const kept = { ...asRecord(oldMeal?.macros), ...oldMeal, macros: undefined };
    meals.push({ name: '', ...kept, ...meal, ...(meal.foods && { foods }) });
  }
  return { ...day, meals };
}

/** A new plan has the days that are said, all at once; later they change, and none is added. */
export function emptyPlan({ type = 'single-day', days = [] }: DataPatch): UnknownRecord {
  const said = new Set(days.map(({ dayNumber }) => dayNumber));
  const numbered = days.map((_, index) => ({ dayNumber: index + 1 }));
  const isWhole = numbered.every(({ dayNumber }) => said.has(dayNumber));
  requireAi(
    type !== 'weekly-pattern' || (isWhole && days.length === 7),
    'invalid_input',
    SEVEN_DAYS,
  );
  requireAi(
    type !== 'custom-daily' || days.length > 0,
    'invalid_input',
    'Ein Tagesplan benötigt mindestens einen Tag.',
  );
  requireAi(isWhole, 'invalid_input', 'Nummeriere die Tage lückenlos ab dayNumber 1.');
  requireAi(
    WITH_DAYS.has(type) || days.length === 0,
    'invalid_input',
    'Nenne auch type: Eigene Tage gibt es mit weekly-pattern oder custom-daily.',
  );
  return { type, ...(days.length > 0 && { days: numbered }) };
}

async function overlayDays<By extends 'dayNumber' | 'date'>(
  old: readonly UnknownRecord[],
  patches: readonly (DayPatch & Record<By, unknown>)[],
  by: By,
  source: FoodSource,
  refusal = 'Diesen Tag hat der Plan nicht. Für ein einzelnes Datum gibt es schedule_change.',
): Promise<UnknownRecord[]> {
  const days = [...old];
  for (const patch of patches) {
    const index = days.findIndex((day) => day[by] === patch[by]);
    const day = days[index];
    requireAi(day, 'invalid_input', refusal);
    days[index] = await overlayDay(day, patch, source);
  }
  return days;
}

const daysOf = (data: UnknownRecord) => [data, ...listOf(data.days), ...listOf(data.overrides)];

const hasDistinctIds = (list: unknown) => {
  const ids = listOf(list).flatMap(({ id }) => id ?? []);
  return new Set(ids).size === ids.length;
};

function assertDistinctIds(data: UnknownRecord): void {
  for (const { meals } of daysOf(data)) {
    requireAi(hasDistinctIds(meals), 'invalid_input', 'Doppelte Mahlzeiten-ID.');
    for (const { foods } of listOf(meals))
      requireAi(hasDistinctIds(foods), 'invalid_input', 'Doppelte Lebensmittel-ID.');
  }
}

export async function mergePlanData(
  stored: UnknownRecord,
  { type: said, days, overrides, ...top }: DataPatch,
  source: FoodSource,
): Promise<UnknownRecord> {
  const type = stored.type ?? 'single-day';
  requireAi(
    !said || said === type,
    'invalid_input',
    'Ein Plan behält seinen type. Lege für einen anderen einen neuen an.',
  );
  const hasDays = WITH_DAYS.has(type);
  requireAi(
    !hasDays || Object.keys(top).every((name) => name === 'notes'),
    'invalid_input',
    'In diesem Plan hat jeder Tag seine eigenen Ziele und Mahlzeiten: Nenne sie in days.',
  );
  // An older plan without calories would hide those that it gets.
  const macros = isRecord(stored.macros) && { calories: asRecord(top).calories, ...stored.macros };
  const old = jsonRecord(inTodaysForm({ ...stored, ...(macros && { macros }) }));
  // A weekly pattern is read by position, whatever numbers its days carry.
  const isWeek = type === 'weekly-pattern';
  const numbered = listOf(hasDays && old.days).map((day, n) => ({
    ...day,
    dayNumber: isWeek ? n + 1 : (day.dayNumber ?? n + 1),
  }));
  const noDay = isWeek ? SEVEN_DAYS : undefined;
  const data = {
    ...(hasDays ? { ...old, ...top } : await overlayDay(old, top, source)),
    ...(days && { days: await overlayDays(numbered, days, 'dayNumber', source, noDay) }),
    ...(overrides && {
      overrides: await overlayDays(listOf(old.overrides), overrides, 'date', source),
    }),
  };
  assertDistinctIds(data);
  return data;
}

export function nutritionFoodIds(data: UnknownRecord): string[] {
  const foods = daysOf(data).flatMap(({ meals }) => listOf(meals).flatMap((m) => listOf(m.foods)));
  const ids = foods.map(({ food_id }) => {
    requireAi(
      isText(food_id) && /^[^\s,]{1,200}$/.test(food_id),
      'invalid_input',
      'Jedes verordnete Lebensmittel muss mit einem vorhandenen Katalogeintrag verknüpft sein.',
    );
    return food_id;
  });
  return [...new Set(ids)];
}

const mapList = (parent: UnknownRecord, name: string, map: (each: UnknownRecord) => unknown) =>
  Array.isArray(parent[name]) ? { ...parent, [name]: listOf(parent[name]).map(map) } : parent;

/** Gives every food the name that the catalogue has for it. */
export function canonicalNutritionFoods(
  data: UnknownRecord,
  catalogue: ReadonlyMap<unknown, UnknownRecord>,
): UnknownRecord {
  const named = (food: UnknownRecord) => {
    const known = catalogue.get(food.food_id);
    requireAi(known, 'invalid_input', 'Das verordnete Lebensmittel ist nicht mehr verfügbar.');
    return { ...food, name: known.name };
  };
  const inDay = (day: UnknownRecord) => mapList(day, 'meals', (m) => mapList(m, 'foods', named));
  return mapList(mapList(inDay(data), 'days', inDay), 'overrides', inDay);
}

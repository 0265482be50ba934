/** Meals with prescribed foods, as templates and plans store them. */
import { sum } from '@shared/core/numbers';
import { SNAPSHOT_KEYS, snapshotFromBasis } from '@shared/nutrition/food-snapshot';
import { numbersOf } from '@shared/nutrition/macro-targets';
import { stapleNamed } from './food-catalogue';

/**
 * The food names are looked up with stapleNamed and must match a staple letter for letter.
 * Quantities are in the staple's own unit, so the 15 of Olivenöl are millilitres.
 */
const MENU: readonly (readonly [name: string, time: string, Record<string, number>])[] = [
  [
    'Frühstück',
    '07:00',
    { Haferflocken: 60, 'Skyr, natur': 200, Heidelbeeren: 125, Mandelmus: 12 },
  ],
  [
    'Mittagessen',
    '12:30',
    { 'Hähnchenbrust, roh': 150, 'Basmatireis, trocken': 70, Brokkoli: 200, Olivenöl: 15 },
  ],
  ['Snack', '16:00', { Banane: 120, Magerquark: 200 }],
  ['Abendessen', '19:30', { Lachsfilet: 170, Kartoffeln: 330, Blattspinat: 150 }],
];

/** The calories that the menu's quantities come to, roughly. */
const MENU_CALORIES = 1950;

type MakeId = (...parts: (string | number)[]) => string;

/**
 * Builds one food of a meal from its staple: the figures for the prescribed quantity, and beside
 * them the basis they were worked out from.
 */
function prescribed(id: string, name: string, quantity: number) {
  const food = stapleNamed(name);
  const unit = food.portions?.[0]?.unit ?? 'g';
  // A product keeps its calories as energy_kcal, whereas the other snapshot keys have the same
  // name on both sides.
  const basis = numbersOf(SNAPSHOT_KEYS, (key) =>
    key === 'calories' ? food.energy_kcal : food[key],
  );
  return {
    id,
    food_id: food.id,
    source: food.source,
    name,
    quantity,
    unit,
    ...snapshotFromBasis(basis, quantity, unit),
    basis,
  };
}

/** Four meals, scaled to a day's calories. */
export const menuFor = (calories: number, idOf: MakeId) =>
  MENU.map(([name, time, quantities]) => {
    // Quantities scale in proportion and are rounded to steps of 5. At 2150 calories, 60 g of
    // Haferflocken become 66.2 and then 65. The rounding applies at 1950 too, where 12 g of
    // Mandelmus become 10.
    const foods = Object.entries(quantities).map(([food, quantity]) =>
      prescribed(idOf(name, food), food, Math.round((quantity * calories) / MENU_CALORIES / 5) * 5),
    );
    // The meal's figures are summed from its rounded foods, so they agree with what is listed and
    // may miss the requested calories slightly.
    const targets = numbersOf(SNAPSHOT_KEYS, (key) =>
      Math.round(sum(foods.map((food) => food[key]))),
    );
    return { id: idOf(name), name, time, ...targets, foods };
  });

/** The same as an older editor stored it: nested figures, and foods without a basis. */
export const legacyMenuFor = (calories: number, idOf: MakeId) =>
  menuFor(calories, idOf).map((meal) => ({
    id: meal.id,
    name: meal.name,
    time: meal.time,
    macros: numbersOf(SNAPSHOT_KEYS, (key) => meal[key]),
    foods: meal.foods.map((food) => ({
      id: food.id,
      name: food.name,
      portion: food.quantity,
      portionUnit: food.unit,
      macros: numbersOf(SNAPSHOT_KEYS, (key) => food[key]),
    })),
  }));

/**
 * Protein and fat are fixed, and carbohydrates take up the rest: 2150 - 600 - 540 leaves 1010
 * kcal, which is 252.5 g, rounded to 253. Below 1140 calories the result would be negative.
 */
const targetsFor = (calories: number) => ({
  calories,
  protein: 150,
  carbs: Math.round((calories - 4 * 150 - 9 * 60) / 4),
  fat: 60,
});

/**
 * The two templates lie around the given figure: 2050 yields 2150 for training and 1850 for rest.
 */
export const dayTemplatesFor = (calories: number, idOf: MakeId) => [
  { id: idOf('training'), name: 'Trainingstag', ...targetsFor(calories + 100) },
  { id: idOf('rest'), name: 'Ruhetag', ...targetsFor(calories - 200) },
];

/** More on the three training days, and one day of its own. */
export function weeklyPlanData(feastDay: string, idOf: MakeId) {
  // The day's targets come from the formula and the meals from the scaled menu, so the two need
  // not add up to the same figures.
  const day = (calories: number) => ({
    ...targetsFor(calories),
    fiber: 30,
    water: 2.5,
    salt: 6,
    micronutrients: [
      { name: 'Iron', amount: 16, unit: 'mg' },
      { name: 'Vitamin D', amount: 20, unit: 'mcg' },
    ],
    meals: menuFor(calories, idOf),
  });
  // Days are numbered from 1, which puts the 2150 calories on days 1, 3 and 5. The override
  // carries a date in place of a day number, and holds a complete day of its own.
  return {
    type: 'weekly-pattern',
    days: [2150, 1950, 2150, 1950, 2150, 2050, 1950].map((calories, index) => ({
      dayNumber: index + 1,
      ...day(calories),
    })),
    overrides: [{ date: feastDay, ...day(2600) }],
    notes:
      'Reis und Kartoffeln sind austauschbar. An Trainingstagen den Snack nach der Einheit essen.',
    day_templates: dayTemplatesFor(2050, idOf),
  };
}

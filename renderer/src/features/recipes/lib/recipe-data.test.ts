/*
 * Checks what happens to recipe contents between storage, the editor and the clients' apps. Stored
 * JSON is parsed, often edited, and then composed for the server or converted to the personal
 * form. The cases pin nutrient sums, quantities typed as text, the handling of unknown keys and
 * blank lines, and the merging of translations.
 */
import type { PersonalRecipeRow } from '@shared/nutrition/recipes';
import { expect, it } from 'vitest';
import { inQuantity } from '@/features/nutrition/lib/food-entries';
import { localizedRecipeView, toPersonalRecipeData } from './personal-recipe';
import {
  amountIn,
  composeEditorRecipe,
  effectiveMacros,
  parseCompanyRecipeData,
  readIngredient,
  readStep,
} from './recipe-data';

/**
 * The stored 1 kcal disagrees with the ingredients, and no ingredient states the 20 g of protein.
 */
const STORED = {
  servings: 4,
  cuisine: 'Indian',
  ingredients: [
    { name: 'Lentils', quantity: 200, unit: 'g', macros: { calories: 1200, sugar_g: 2 }, aisle: 3 },
    { name: 'Salt', unit: 'pinch' },
  ],
  steps: [{ text: 'Cook', timer: true }],
  macros: { calories: 1, protein_g: 20 },
};

it('derives what the ingredients state, and keeps keys that it doesn’t know', () => {
  const data = parseCompanyRecipeData(STORED);
  // 1200 kcal over 4 servings gives 300, which replaces the stored 1. Protein stays as typed, and
  // fat, stated nowhere, is written as null.
  expect(composeEditorRecipe(data, effectiveMacros(data))).toMatchObject({
    ...STORED,
    macros: { calories: 300, protein_g: 20, fat_g: null },
  });
});

it('forgets the calories of ingredients that are gone, and lines that say nothing', () => {
  const typed = parseCompanyRecipeData(STORED);
  // Composing stores the derived 300 kcal. Parsing it again must recognise that number as a sum,
  // or it would outlast the lentils.
  const stored = parseCompanyRecipeData(composeEditorRecipe(typed, effectiveMacros(typed)));
  const [, salt] = stored.ingredients;
  // A blank line takes the place of the lentils, and a blank step is appended.
  const edited = {
    ...stored,
    ingredients: [readIngredient({}), ...(salt ? [salt] : [])],
    steps: [...stored.steps, readStep({})],
  };
  // `toMatchObject` compares array lengths too, so a blank line left in would fail here.
  expect(composeEditorRecipe(edited, effectiveMacros(edited))).toMatchObject({
    ingredients: [{ name: 'Salt', unit: 'pinch' }],
    steps: [{ text: 'Cook' }],
    macros: { calories: null, protein_g: 20 },
  });
  expect(toPersonalRecipeData(edited, {})).toMatchObject({
    ingredients: [{ id: '1', foodName: 'Salt' }],
    cookingSteps: [{ stepNumber: 1, instruction: 'Cook' }],
  });
});

it.each([
  ['1/2', '1/2'],
  ['1,5', 1.5],
  ['1.500', 1500],
  ['', undefined],
])('stores "%s" as it is typed for a line without nutrients as %j', (quantity, stored) => {
  const data = parseCompanyRecipeData({ ingredients: [{ name: 'Salt' }] });
  const ingredients = data.ingredients.map((line) => ({ ...line, quantity }));
  const saved = composeEditorRecipe({ ...data, ingredients }, {});
  // A line without nutrients must not gain a `macros` key, which `toEqual` would report.
  expect(saved.ingredients).toEqual([
    { name: 'Salt', unit: '', ...(stored && { quantity: stored }) },
  ]);
  expect(toPersonalRecipeData({ ...data, ingredients }, {}).ingredients).toEqual([
    { id: '1', foodName: 'Salt', portionSize: `${stored ?? ''}` },
  ]);
});

it.each([
  ['1/2', 240],
  ['1 ½', 80],
  ['0,5', 240],
  [1.375, 87],
  ['some', 120],
])('counts "%s" of 120 kcal as %d kcal when it becomes 1', (quantity, calories) => {
  // Half of an avocado at 120 kcal makes a whole one 240, and 120 / 1.5 makes 80. 120 / 1.375 is
  // 87.27, rounded to 87. "some" reads as 0, which gives nothing to scale by, so the 120 stays.
  const avocado = readIngredient({ quantity, macros: { calories: 120 } });
  expect(inQuantity(avocado, amountIn(quantity), 1).macros.calories).toBe(calories);
});

// Runs once with a stored `basis` and once without, where only the line's own macros are known.
it.each([{ basis: { calories: 47, fat_g: 1.5 } }, {}])(
  'counts 300 ml of milk as such after a slip has been saved (%j)',
  (known) => {
    const milk = { name: 'Milk', quantity: 200, unit: 'ml', macros: { calories: 94, fat_g: 3 } };
    const recipe = parseCompanyRecipeData({ ingredients: [{ ...milk, ...known }] });
    // Each call composes and parses again, so only what is stored carries over to the next change.
    const savedWith = (from: typeof recipe, quantity: number) => {
      const ingredients = from.ingredients.map((line) => ({
        ...line,
        ...inQuantity(line, amountIn(line.quantity), quantity),
      }));
      return parseCompanyRecipeData(composeEditorRecipe({ ...from, ingredients }, {}));
    };
    // 0.3 ml holds 0.141 kcal, too little to scale back from once rounded. The result must still
    // follow from 94 kcal per 200 ml: 141 for 300 ml.
    const { ingredients } = savedWith(savedWith(recipe, 0.3), 300);
    expect(ingredients).toMatchObject([{ quantity: 300, macros: { calories: 141, fat_g: 4.5 } }]);
    // A nutrient that was never stated stays absent instead of turning into zero or null.
    expect(ingredients[0]?.macros).not.toHaveProperty('fiber_g');
  },
);

it('hands a recipe over in the form of the clients’ apps', () => {
  // `toStrictEqual` also rejects keys set to undefined, so unset fields have to be left out
  // entirely.
  expect(toPersonalRecipeData(parseCompanyRecipeData(STORED), { calories: 300 })).toStrictEqual({
    servings: 4,
    ingredients: [
      { id: '1', foodName: 'Lentils', portionSize: '200 g', calories: 1200 },
      { id: '2', foodName: 'Salt', portionSize: 'pinch' },
    ],
    cookingSteps: [{ stepNumber: 1, instruction: 'Cook' }],
    caloriesPerServing: 300,
  });
});

it('merges a translation over a client’s recipe without losing a step’s photo', () => {
  const row: Partial<PersonalRecipeRow> = {
    name: 'Suppe',
    data: { cooking_steps: [{ stepNumber: 1, instruction: 'Kochen', imageMediaId: 'photo' }] },
    translations: {
      en: { name: 'Soup', data: { cooking_steps: [{ stepNumber: 1, instruction: 'Cook' }] } },
    },
  };
  // "en-GB" finds the "en" translation. The photo exists only in the base step, and the count has
  // to find the steps under `cooking_steps`.
  expect(localizedRecipeView(row as PersonalRecipeRow, 'en-GB')).toMatchObject({
    name: 'Soup',
    isMerged: true,
    ingredientCount: 0,
    stepCount: 1,
    data: { cooking_steps: [{ instruction: 'Cook', imageMediaId: 'photo' }] },
  });
});

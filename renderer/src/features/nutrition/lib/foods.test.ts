/*
 * Checks how foods get a default portion, a portion label and a source credit, and how a food's
 * macros follow its quantity. The first three groups are tables that feed one row at a time to a
 * helper. The last two tests send entries through `entryToWireFood` and `wireFoodToEntry`, so
 * whatever rescaling needs has to survive the stored shape.
 */
import type { FoodPortion } from '@shared/nutrition/food-product';
import { expect, it } from 'vitest';
import { foodAttributionLine } from './food-credit';
import { entryFromPick, withQuantity } from './food-entries';
import { portionLabel, productDefaultPortion, productPortionUnit } from './food-portions';
import { entryToWireFood, wireFoodToEntry } from './meal-slots';

const portion = (amount: number, is_default = false, unit: 'g' | 'ml' = 'g'): FoodPortion => ({
  amount,
  unit,
  is_default,
  label_key: '',
  j_label_i18n: {},
});

// A default portion beats the first one, and a portion of 0 is passed over together with its unit:
// 30 g, not 30 ml. Packaging is multiplied out and converted, so 4 × 125 is 500 g and 33 cl is 330
// ml.
it.each([
  [{ portions: [portion(63), portion(53, true)], serving_size_g: 100 }, '53 g'],
  [{ portions: [portion(63), portion(53)] }, '63 g'],
  [{ portions: [portion(0, true, 'ml')], serving_size_g: 30 }, '30 g'],
  [{ packaging_size: { value: 4, unit: 'g', multiplier: 125 } }, '500 g'],
  [{ packaging_size: { value: 33, unit: 'cl' } }, '330 ml'],
  [{ packaging_size: { value: 6, unit: 'stk' }, micronutrients: { label_unit: 'ml' } }, '6 ml'],
  [{ serving_size_ml: 200 }, '200 ml'],
  [{}, '100 g'],
])('%j is prescribed as %s', (row, amount) => {
  expect(`${productDefaultPortion(row)} ${productPortionUnit(row)}`).toBe(amount);
});

// The exact locale comes first, then its language, then English, then whatever text is there.
// Blank text and non-text count as missing.
it.each([
  [{ de_DE: '1 Ei', de: 'Ei' }, 'de-DE', '1 Ei'],
  [{ en: 'egg', de: 'Ei' }, 'de-AT', 'Ei'],
  [{ it: 'uovo', en: 'egg' }, 'fr', 'egg'],
  [{ it: 'uovo' }, 'fr', 'uovo'],
  [{ de: '  ', en: 42 }, 'de', null],
])('labels %j in %s as %s', (j_label_i18n, language, label) => {
  expect(portionLabel({ j_label_i18n }, language)).toBe(label);
});

const RECORD = { name: 'Importer', license: 'CC0' };

// A plain object inherits `constructor`, so a bare key lookup would find something for that
// source.
it.each([
  ['openfoodfacts', null, 'Open Food Facts · ODbL 1.0'],
  ['openfoodfacts', RECORD, 'Importer · CC0'],
  ['USER', RECORD, null],
  ['constructor', null, null],
])('credits the source %s with %j as %s', (source, source_attribution, line) => {
  expect(foodAttributionLine({ source, source_attribution })).toBe(line);
});

it('rescales a stored pick from its basis, and any other food in proportion', () => {
  const pick = entryFromPick(
    { id: 'f', name: 'Skyr', source: 'usda', energy_kcal: 64, protein_g: 11 },
    1,
    'g',
  );
  // The values count per 100, so 150 g gives 64 × 1.5 = 96 kcal.
  expect(withQuantity(wireFoodToEntry(entryToWireFood(pick)), 150).macros).toMatchObject({
    calories: 96,
    protein_g: 16.5,
  });
  // The 80 kcal double to 160; the basis of 64 is not used for servings.
  const servings = wireFoodToEntry({
    quantity: 1,
    unit: 'serving',
    calories: 80,
    basis: { calories: 64 },
  });
  expect(withQuantity(servings, 2).macros).toEqual({ calories: 160 });
});

it('takes two eggs of an older plan, which names no unit, for no grams', () => {
  const eggs = withQuantity(wireFoodToEntry({ name: 'Egg', quantity: 1, calories: 78 }), 2);
  expect(entryToWireFood(eggs)).toMatchObject({ quantity: 2, calories: 156 });
  // With one, an assistant could make 120 g of them.
  expect(entryToWireFood(eggs)).not.toHaveProperty('basis');
});

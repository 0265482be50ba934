/*
 * Pins down the arithmetic behind nutrition targets: how calories follow the macros, how macros
 * scale to entered calories, how micronutrient rows are renamed and compared, and how the calorie
 * calculator gets its figures. Apart from the client's measures, which are fed into the
 * calculator, the groups are independent of each other.
 */
import { expect, it } from 'vitest';
import {
  type CalcInput,
  calculate,
  invalidMeasures,
  lacksGender,
  measuresOf,
} from './calorie-calculator';
import {
  applyMacroEdit,
  isCaloriesTypedByHand,
  scaleMacrosToEnteredCalories,
} from './macro-coupling';
import { micronutrientsDiffer, renameMicronutrient } from './micronutrients';

// In the first row 150 × 4 + 200 × 4 + 60 × 9 gives 1940. Clearing the last macro clears the
// derived calories too, while typed calories stay even at 0, and a fibre edit leaves 420 alone.
it.each([
  [{ protein_g: 150, carbs_g: 200 }, 'fat_g', 60, false, 1940],
  [{ protein_g: 100, calories: 400 }, 'protein_g', undefined, false, undefined],
  [{ calories: 0 }, 'fat_g', 70, true, 0],
  [{ calories: 420, protein_g: 100 }, 'fiber_g', 30, false, 420],
] as const)(
  '%j with %s %s (typed calories: %s) has %s kcal',
  (macros, key, value, isTyped, calories) => {
    expect(
      applyMacroEdit<{ calories?: number; protein_g?: number }>(macros, key, value, isTyped).macros
        .calories,
    ).toBe(calories);
  },
);

// The macros amount to 400 + 400 + 450 = 1250 kcal, so 1200 and 1300 still count as derived.
it('tolerates 50 kcal between the calories and the macros', () => {
  const macros = { protein_g: 100, carbs_g: 100, fat_g: 50 };
  expect(
    [1199, 1200, 1300, 1301].map((calories) => isCaloriesTypedByHand({ ...macros, calories })),
  ).toEqual([true, false, false, true]);
});

// 100 g each of protein and carbs make 800 kcal, so 1600 doubles both. With macros that sum to 0
// there is no factor, and nothing changes.
it.each([
  [
    { calories: 1600, protein_g: 100, carbs_g: 100 },
    { calories: 1600, protein_g: 200, carbs_g: 200 },
  ],
  [
    { calories: 1600, protein_g: 0 },
    { calories: 1600, protein_g: 0 },
  ],
])('scales %j to %j', (macros, scaled) =>
  expect(scaleMacrosToEnteredCalories(macros)).toStrictEqual(scaled),
);

it.each([
  [{ name: 'Iron', unit: 'mg' }, ' vitamin d', 'mcg'],
  [{ name: 'Iron', unit: 'IU' }, 'Vitamin D', 'IU'],
  [{ name: 'Selenium', unit: 'mcg', amount: 55 }, 'Selen', 'mcg'],
  [{ name: 'Omega-3', amount: 2 }, 'Omega-3 (EPA)', 'g'],
])('renames %j to "%s", in %s', (row, name, unit) =>
  expect(renameMicronutrient(row, name)).toEqual({ ...row, name, unit }),
);

// Names are compared trimmed, but the order of the rows counts as a difference.
it('ignores blank rows', () => {
  const [iron, zinc] = [{ name: 'Iron' }, { name: 'Zinc' }];
  expect(micronutrientsDiffer([iron], [{ name: ' Iron ' }, { name: '  ' }])).toBe(false);
  expect(micronutrientsDiffer([iron, zinc], [zinc, iron])).toBe(true);
});

const PERSON: CalcInput = {
  formula: 'mifflin',
  gender: 'male',
  age: 30,
  weightKg: 80,
  heightCm: 180,
  bodyFat: 20,
  activity: 'sedentary',
  goal: 'lose',
  split: 'balanced',
};

it('calculates by the published equations, and flags only the measures that one needs', () => {
  expect(calculate(PERSON)).toEqual({
    bmr: 1780,
    tdee: 2136,
    targetCalories: 1709,
    macros: { protein_g: 128, carbs_g: 171, fat_g: 57 },
  });
  expect(
    (['harris', 'katch'] as const).map((formula) => calculate({ ...PERSON, formula }).bmr),
  ).toEqual([1854, 1752]);
  // Body fat isn't flagged, because the Mifflin equation doesn't use it.
  expect(invalidMeasures({ ...PERSON, weightKg: Number.NaN, bodyFat: Number.NaN })).toEqual([
    'weightKg',
  ]);
});

it('starts from what is known of a client, and leaves the rest to be entered', () => {
  const client = { gender: 'male', date_of_birth: '1988-05-14', weight_kg: 96.2 };
  // The day before the birthday still gives 38, the birthday itself 39. An unknown height must
  // replace the 180 of PERSON, or it would pass as entered.
  const input = { ...PERSON, ...measuresOf(client, null, '2027-05-13') };
  expect(input).toMatchObject({ gender: 'male', age: 38, weightKg: 96.2 });
  expect(invalidMeasures(input)).toEqual(['heightCm']);
  expect(lacksGender({ ...PERSON, ...measuresOf({ gender: 'other' }, 21, '2027-05-14') })).toBe(
    true,
  );
  expect(measuresOf(client, 21, '2027-05-14')).toMatchObject({ age: 39, bodyFat: 21 });
});

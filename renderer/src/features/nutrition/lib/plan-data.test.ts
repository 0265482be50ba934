/*
 * Checks that meals and plan data survive reading and writing without losing what the code doesn't
 * model. The first group sends stored meals through `wireMealToSlot` and back through
 * `slotToWireMeal`, then covers summing foods and picking the day for a date. The second builds
 * single-day data over a previous plan and looks at which old keys remain.
 */
import { describe, expect, it } from 'vitest';
import { slotToWireMeal, sumFoodMacros, wireMealToSlot } from './meal-slots';
import { buildSingleDayPlanData, resolveDayMeals } from './plan-data';

describe('a meal', () => {
  // `note` and `basis` are not fields of an entry, and the null brand must not vanish on the way.
  const food = { id: 'f', note: 'raw', name: 'Oats', brand: null, fat_g: 0.1, basis: { fat_g: 1 } };
  const foods = [food, { ...food, id: 'g', fat_g: 0.2 }];
  const stored = { cook_minutes: 5, id: 'm', name: 'Lunch', time: '12:30', calories: 500, foods };

  // Comparing text also catches a changed order of keys.
  it('is written exactly as it was read', () =>
    expect(JSON.stringify(slotToWireMeal(wireMealToSlot(stored)))).toBe(JSON.stringify(stored)));

  it('loses what was cleared and keeps what it does not know', () => {
    // The empty time, the missing calories and the empty food list are all removed, and 40.5 g is
    // rounded to 41.
    const edit = { time: '', macros: { protein_g: 40.5 }, foods: [] };
    expect(slotToWireMeal({ ...wireMealToSlot(stored), ...edit })).toStrictEqual({
      cook_minutes: 5,
      id: 'm',
      name: 'Lunch',
      protein_g: 41,
    });
    expect(slotToWireMeal({ ...wireMealToSlot(stored), foods: undefined }).foods).toEqual(foods);
  });

  it('gets its id and the current shape with the first save, and keeps both', () => {
    const saved = slotToWireMeal(
      wireMealToSlot({
        name: 'Lunch',
        calories: 520,
        macros: { calories: 1, protein_g: 40 },
        foods: [
          { id: 'f', name: 'Oats', portion: 80, portionUnit: 'g', macros: { calories: 280 } },
        ],
      }),
    );
    // The flat 520 kcal beat the nested 1, and the protein, which is only nested, moves up.
    expect(saved).toStrictEqual({
      id: expect.stringMatching(/^[\da-f-]{36}$/),
      name: 'Lunch',
      calories: 520,
      protein_g: 40,
      foods: [{ id: 'f', name: 'Oats', quantity: 80, unit: 'g', calories: 280 }],
    });
    expect(slotToWireMeal(wireMealToSlot(saved))).toStrictEqual(saved);
  });

  // In floating point 0.1 + 0.2 is slightly more than 0.3, so the sum has to be rounded.
  it('adds up its foods', () =>
    expect(sumFoodMacros(wireMealToSlot(stored).foods)).toStrictEqual({ fat_g: 0.3 }));

  it("comes from the date's own day", () => {
    // The dates are a Monday and a Tuesday. Monday's empty day doesn't fall back to the meals at
    // the root, and Tuesday's stray 7 is skipped.
    const data = { type: 'weekly-pattern', meals: [stored], days: [{}, { meals: [7, stored] }] };
    const counts = ['2026-08-24', '2026-08-25'].map((day) => resolveDayMeals(data, day).length);
    expect(counts).toEqual([0, 1]);
  });
});

describe('single-day plan data', () => {
  const extended = { water: 3.2, fiber: 30, micronutrients: [{ name: 'Iron' }] };
  // `fat`, `macros` and `days` are modelled and must go; `day_templates` and `author` are not, and
  // stay.
  const previous = { ...extended, fat: 60, macros: {}, days: [], day_templates: [], author: 'app' };
  // Calories of 0 are written, but fibre of 0 and a nutrient with a blank name count as not set.
  const macros = { calories: 0, fiber_g: 0, salt_g: 5, micronutrients: [{ name: ' ' }] };

  it.each([
    [false, extended],
    [true, {}],
  ])('with the extended targets shown: %s', (extendedEdited, kept) =>
    expect(buildSingleDayPlanData({ macros, meals: [], previous, extendedEdited })).toStrictEqual({
      ...{ type: 'single-day', calories: 0, salt: 5, meals: [] },
      ...{ day_templates: [], author: 'app', ...kept },
    }),
  );
});

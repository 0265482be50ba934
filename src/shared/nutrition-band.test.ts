/*
 * Checks on which side of its target band a nutrition value falls, including at the edges and with
 * missing numbers.
 */
import { expect, it } from 'vitest';
import { NUTRITION_TARGET_BAND, nutritionBandSide } from './nutrition-band';

it('counts both edges of the band as on target, whatever binary fractions make of them', () => {
  for (let target = 1; target <= 4000; target++) {
    expect(nutritionBandSide(target * (1 + NUTRITION_TARGET_BAND), target)).toBe('within');
    expect(nutritionBandSide(target * (1 - NUTRITION_TARGET_BAND), target)).toBe('within');
  }
});

// An actual value of 0 is judged like any other, whereas a target of 0 gives no side at all.
it.each([
  [2061, 2000, 'over'],
  [1939, 2000, 'under'],
  [0, 2000, 'under'],
  [2000, 0, null],
  [null, 2000, null],
  [Number.NaN, 2000, null],
  [2000, undefined, null],
])('puts %s beside a target of %s: %s', (actual, target, side) => {
  expect(nutritionBandSide(actual, target)).toBe(side);
});

/*
 * Checks on which side of the target band an amount falls, and that unusable input gives null.
 */
import { expect, it } from 'vitest';
import { NUTRITION_TARGET_BAND, nutritionBandSide } from './nutrition-band';

it('counts both edges of the band as on target, whatever binary fractions make of them', () => {
  const edges = [1 + NUTRITION_TARGET_BAND, 1 - NUTRITION_TARGET_BAND];
  // Multiplying by 1.03 or 0.97 can land a hair outside the exact edge, which the ROUNDING slack
  // absorbs.
  const targets = Array.from({ length: 4000 }, (_, i) => i + 1);
  const missed = targets.filter((target) =>
    edges.some((edge) => nutritionBandSide(target * edge, target) !== 'within'),
  );
  expect(missed).toEqual([]);
});

// Around 2000 the band runs from 1940 to 2060.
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

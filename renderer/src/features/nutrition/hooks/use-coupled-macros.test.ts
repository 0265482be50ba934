/*
 * Tests that calories follow the macros until somebody types them. The first cases mount the hook
 * with a stubbed callback and make one edit. The last one feeds each result back through state, so
 * its edits build on each other and their order matters.
 */
import { act, renderHook } from '@testing-library/react';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import type { CoupledMacros } from '../lib/macro-coupling';
import { useCoupledMacros } from './use-coupled-macros';

// With 4 kcal per gram of protein, 150 g add 600. Carbs of 200 g make exactly 800, so those
// calories follow to 1400, while 2000 without macros and 2400 beside 200 g of carbs count as typed
// and stay.
it.each([
  [{ calories: 2000 }, 2000],
  [{ calories: 2400, carbs_g: 200 }, 2400],
  [{ calories: 800, carbs_g: 200 }, 1400],
  [{}, 600],
])('opened with %j, has %s kcal after 150 g of protein', (macros, calories) => {
  const onChange = vi.fn();
  renderHook(() => useCoupledMacros(macros, onChange)).result.current.set('protein_g', 150);
  expect(onChange).toHaveBeenCalledWith({ ...macros, protein_g: 150, calories });
});

it('gives rounded calories back with the macros that they were given for', () => {
  // The macros add up to 600 + 1000 + 675 = 2275, so the 2300 is a rounded figure close enough not
  // to count as typed.
  const opened: CoupledMacros = { calories: 2300, protein_g: 150, carbs_g: 250, fat_g: 75 };
  const { result } = renderHook(() => {
    const [macros, onChange] = useState(opened);
    return { macros, ...useCoupledMacros(macros, onChange) };
  });
  const caloriesAfter = (...edit: Parameters<typeof result.current.set>) => {
    act(() => result.current.set(...edit));
    return result.current.macros.calories;
  };
  expect(caloriesAfter('protein_g', 160)).toBe(2315);
  expect(caloriesAfter('fat_g', undefined)).toBe(1640);
  expect(caloriesAfter('fat_g', 75)).toBe(2315);
  // All three macros are as opened again, so the answer is 2300 and not the sum of 2275.
  expect(caloriesAfter('protein_g', 150)).toBe(2300);
  // An emptied figure is left to the macros.
  expect(caloriesAfter('calories', undefined)).toBeUndefined();
  expect(caloriesAfter('protein_g', 15)).toBe(1735);
  // Emptying the calories also replaced the remembered 2300, which leaves the plain sum.
  expect(caloriesAfter('protein_g', 150)).toBe(2275);
});

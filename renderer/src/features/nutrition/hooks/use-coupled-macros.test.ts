import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useCoupledMacros } from './use-coupled-macros';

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

/*
 * Checks that a chosen phase survives loading but not its removal from the list, and that
 * malformed stored selections are dropped. Both tests feed the store through local storage.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useTimeframeStore } from '@/stores/timeframe-store';
import { useClientTimeframe } from './use-client-timeframe';

const KEY = 'quorvandel-timeframe-scope';

/**
 * The browser sends a storage event only to other windows, so this one has to dispatch it by hand
 * for the store to read the new value.
 */
function writeFromAnotherWindow(state: unknown) {
  localStorage.setItem(KEY, JSON.stringify({ state, version: 1 }));
  act(() => void window.dispatchEvent(new StorageEvent('storage', { key: KEY })));
}

it('keeps a chosen phase while the phases load, and forgets it once a list lacks it', () => {
  const chosen = { preset: 'phase', phaseId: 'cut' };
  writeFromAnotherWindow({ byContract: { k1: chosen } });
  const { result, rerender } = renderHook(
    (phases: { id: string }[] | null) => useClientTimeframe('k1', phases),
    { initialProps: null as { id: string }[] | null },
  );
  expect(result.current.selection).toEqual(chosen);
  rerender([{ id: 'cut' }]);
  expect(result.current.selection).toEqual(chosen);
  // The loaded list lacks the chosen phase: the selection falls back to seven days, and the effect
  // then removes the entry of k1 from the store.
  rerender([{ id: 'bulk' }]);
  expect(result.current.selection).toEqual({ preset: '7d' });
  expect(useTimeframeStore.getState().byContract).toEqual({});
});

it.each([
  [[], {}],
  [{ byContract: [{ preset: '4w' }] }, {}],
  [{ byContract: { a: 'text', b: [], c: { preset: '4w' } } }, { c: { preset: '4w' } }],
])('restores only what is usable of %j', (stored, expected) => {
  writeFromAnotherWindow(stored);
  expect(useTimeframeStore.getState().byContract).toEqual(expected);
});

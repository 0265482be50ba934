/*
 * Moves the time of the last fetch from five minutes ago to now and checks that the hook's result
 * stays the same array.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useSyncStore } from '@/stores/sync-store';
import { useUnknownDays } from './use-unknown-days';

it('gives the screens no reason to compute a client anew after each synchronisation', () => {
  const fetchedAt = (at: number) =>
    useSyncStore.getState().setSyncState({ recordsFetchedAt: new Date(at).toISOString() });
  fetchedAt(Date.now() - 300_000);
  const { result } = renderHook(() => useUnknownDays('client'));
  const before = result.current;
  act(() => fetchedAt(Date.now()));
  // `toBe` compares identity: an equal but new array would rerun every memo that depends on it.
  expect(result.current).toBe(before);
});

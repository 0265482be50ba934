/*
 * Checks that the nutrition figures leave out the day of the last fetch, whose meals may be
 * incomplete. The sync store is given a fetch time in the past, the entity api serves two diary
 * entries, and the hook reads a window that ends on the day of that fetch.
 */
import { addDays } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useSyncStore } from '@/stores/sync-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useDomainNutrition } from './use-domain-data';

signedIn();

it('takes the meals until an outage for no whole day', async () => {
  const today = todayInZone('UTC');
  // The fetch lies nine days back, so a cutoff at today would let both entries through.
  const [start, fetched] = [addDays(today, -12), addDays(today, -9)];
  useSyncStore.getState().setSyncState({ recordsFetchedAt: `${fetched}T09:00:00Z` });
  stubBridge({ getClientContracts: async () => ok([]) });
  // Counting both days would give two logged days and a mean of (2000 + 400) / 2 = 1200. Only the
  // day before the fetch is whole, hence 1 and 2000 below.
  const items = [
    { id: 'whole', entry_date: addDays(fetched, -1), calories: 2000 },
    { id: 'breakfast', entry_date: fetched, calories: 400 },
  ];
  const entity = (name: string) => ({
    getPageAdvanced: async () => {
      const rows = name === 'nutritionEntries' ? items : [];
      return ok({ items: rows, total: rows.length });
    },
  });
  vi.stubGlobal('api', { entity });
  const scope = { clientId: 'client', window: { start, end: fetched } };
  const { result } = renderHook(() => useDomainNutrition(scope), withCache());
  // Nothing is logged until the diary has loaded, so the exact figures are compared only after
  // that.
  await waitFor(() => expect(result.current.macros.loggedDays).toBeGreaterThan(0));
  expect(result.current.macros).toMatchObject({ loggedDays: 1, avgCalories: 2000 });
});

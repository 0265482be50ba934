/*
 * Checks that a client's height is known while body consent stands and becomes NaN once it is
 * revoked.
 */
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useClientMeasures } from './use-client-measures';

signedIn();

it.each([
  [null, 180],
  ['2026-02-01', Number.NaN],
])(
  'knows the height of a client whose consent was revoked on %s as %s',
  async (revoked_at, heightCm) => {
    const consent = { category: 'body', granted_at: '2026-01-01', revoked_at };
    const contract = { id: 'contract', client_id: 'client', status: 'active' };
    stubBridge({
      getClientContracts: async () => ok([contract]),
      clientActivityMetricEntries: async () => ok({ items: [], total: 0 }),
    });
    // The profile holds the height in both cases, so only the consent can make the difference.
    const profile = { id: 'client', height_cm: 180, weight_kg: 80, date_of_birth: '1990-01-01' };
    vi.stubGlobal('api', {
      entity: () => ({
        get: async () => ok(profile),
        getPageAdvanced: async () => ok({ items: [consent], total: 1 }),
      }),
    });
    const { cache, wrapper } = withCache();
    const { result } = renderHook(() => useClientMeasures('client'), { wrapper });
    // The age needs no consent, so it shows in both cases that the profile has arrived.
    await waitFor(() => expect(result.current.measures.age).toBeGreaterThan(30));
    // The height is also withheld until consent is known, so every request has to finish first.
    // The toBe below treats NaN as equal to itself.
    await waitFor(() => expect(cache.isFetching()).toBe(0));
    expect(result.current.measures.heightCm).toBe(heightCm);
  },
);

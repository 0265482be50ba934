/*
 * Checks that a client's meals survive the renewal of a contract whose plan still hangs on the old
 * one. Contracts come from the bridge stub and plans from the entity stub, and the hook joins them
 * through the test cache.
 */
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useClientActivePlanMeals } from './use-nutrition-plans';

signedIn();

it('keeps the meals after the contract was renewed', async () => {
  const contract = { client_id: 'client', status: 'active' };
  stubBridge({
    getClientContracts: async () =>
      ok([
        { ...contract, id: 'new', start_date: '2026-10-01', renewed_from_id: 'old' },
        { ...contract, id: 'old', start_date: '2026-04-01', end_date: '2026-09-30' },
      ]),
  });
  // It names the old contract and has no end date of its own.
  const plan = {
    id: 'plan',
    client_contract_id: 'old',
    is_active: true,
    start_date: '2026-04-01',
    data: { meals: [{ id: 'late', name: 'Late snack' }] },
  };
  // The plan is only handed out when the filters name the old contract, so asking for the new one
  // alone would find no meals.
  const getPageAdvanced = async ({ filters }: { readonly filters: unknown }) => {
    const items = JSON.stringify(filters).includes('"old"') ? [plan] : [];
    return ok({ items, total: items.length });
  };
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  // The last day of the old contract and the first of the new one, on either side of the change.
  const { result } = renderHook(
    () => ['2026-09-30', '2026-10-01'].map((day) => useClientActivePlanMeals('client', day)),
    withCache(),
  );
  await waitFor(() =>
    expect(result.current).toMatchObject(Array(2).fill([{ name: 'Late snack' }])),
  );
});

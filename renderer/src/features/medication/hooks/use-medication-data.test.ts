/*
 * Checks that useMedicationData still returns replaced plan items whose doses can reach into the
 * requested window, and drops older ones. The api is stubbed, so the hook runs its real path over
 * fixed rows.
 */
import { pastRowId } from '@shared/days/past-rows';
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useMedicationData } from './use-medication-data';

signedIn();

it('lists what was replaced for as long as its doses may count', async () => {
  // The id is shared: pastRowId derives the ids of the replaced rows from it and a day.
  const [user_id, id] = ['client', '5f0a1b2c-3d4e-4f50-8162-738495a6b7c8'];
  const item = { id, user_id, plan_id: 'plan', name: 'Creatine' };
  const before = (day: string, name: string) => ({ ...item, id: pastRowId(id, day), name });
  const rows: Readonly<Record<string, readonly object[]>> = {
    supplementPlans: [{ id: 'plan', user_id }],
    supplementPlanItems: [item, before('2026-12-01', 'Zinc'), before('2026-03-01', 'Iron')],
  };
  // An entity without rows answers with an empty page, so the hook's other queries succeed too.
  const entity = (name: string) => {
    const items = rows[name] ?? [];
    const data = { items, total: items.length };
    return { getPageAdvanced: async () => ({ success: true, data }) };
  };
  vi.stubGlobal('api', { entity });
  const { result } = renderHook(
    () => useMedicationData('client', '2027-01-01', '2027-01-28'),
    withCache(),
  );
  await waitFor(() => expect(result.current.data).toBeDefined());
  // The window starts on 2027-01-01: Zinc's day is 31 days earlier and counts, Iron's is 306 days
  // earlier and doesn't.
  expect(result.current.data?.items.map(({ name }) => name)).toEqual(['Creatine', 'Zinc']);
});

/*
 * Checks that the member list follows the lookup store after the company's coaching data has been
 * read, using a stubbed bridge and a fresh query cache.
 */
import { packCoaching } from '@shared/people/company-coaching';
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useLookupStore } from '@/stores/lookup-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useCompanyCoaching } from './use-company-coaching';

signedIn();

it('lists people under the names that arrive after their contracts', async () => {
  const roles = [{ id: 'r', user_id: 'ida', role: 'trainer' }];
  const coaching = packCoaching({ roles, contracts: [], assignments: [] });
  stubBridge({ getCompanyCoaching: async () => ok(coaching) });
  const { result } = renderHook(useCompanyCoaching, withCache());
  // Ida has a role but no profile yet, so the list is empty. Waiting here ensures that the name
  // really comes after the data.
  await vi.waitFor(() => expect(result.current.data?.members).toEqual([]));
  act(() => useLookupStore.getState().updateProfile({ id: 'ida', first_name: 'Ida' }));
  expect(result.current.data?.members).toMatchObject([{ name: 'Ida' }]);
});

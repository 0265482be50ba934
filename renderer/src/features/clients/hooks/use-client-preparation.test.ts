/*
 * Checks that preparing a client makes the duplicate check read again. The stubbed bridge reports
 * a duplicate only after `prepareClient` was called, so the answer turns true only through a fresh
 * read.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useClientDuplicateDetection } from '@/hooks/use-duplicate-detection';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useClientPreparation } from './use-client-preparation';

signedIn();

it('knows a client whom it has just prepared as a duplicate', async () => {
  // A synced roster keeps the hook from starting its delayed refresh, so no timer is pending when
  // the test ends.
  const created = { user_id: 'nora', contract_id: 'k', roster_synced: true };
  const prepareClient = vi.fn(async () => ({ success: true, data: created }));
  const profileDuplicates = async () => ({
    success: true,
    data: { hasPotentialDuplicates: prepareClient.mock.calls.length > 0, matches: [] },
  });
  stubBridge({ prepareClient, profileDuplicates });
  const { result } = renderHook(
    () => ({
      ...useClientPreparation(),
      known: useClientDuplicateDetection('Nora Albers', '').hasPotentialDuplicates,
    }),
    withCache(),
  );
  expect(result.current.known).toBe(false);
  await act(() =>
    result.current.prepare.mutateAsync({
      email: 'nora@example.com',
      first_name: 'Nora',
      last_name: 'Albers',
    }),
  );
  // The mutation doesn't wait for its refresh of the lists, so the new answer may come after `act`
  // has returned.
  await vi.waitFor(() => expect(result.current.known).toBe(true));
});

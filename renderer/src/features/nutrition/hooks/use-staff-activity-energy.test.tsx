/*
 * Checks that activity data vanishes as soon as a new read finds the contract no longer active.
 * Two hooks share one cache and differ only in the day, so the second one's read of the contract
 * also reaches the first.
 */
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useStaffActivityEnergy } from './use-staff-activity-energy';

signedIn();

it('requests and shows activity only while a fresh read finds the contract active', async () => {
  let status = 'active';
  const getStaffActivityEnergy = vi.fn(async () => ({
    success: true,
    data: { day: '2026-10-15', active_kcal: 420 },
  }));
  stubBridge({ getStaffActivityEnergy });
  // Reads the status when called, so changing the variable changes the next answer.
  const get = async (id: string) => ({
    success: true,
    data: { id, status, client_id: 'client', company_id: ACCOUNT.companyId },
  });
  vi.stubGlobal('api', { entity: () => ({ get }) });
  const { cache, wrapper } = withCache();
  const show = (day: string) =>
    renderHook(() => useStaffActivityEnergy('client', 'contract', day), { wrapper });
  const first = show('');
  await waitFor(() => expect(first.result.current.data?.active_kcal).toBe(420));

  // The cache still holds the contract as active.
  status = 'pending';
  // Mounting it reads the contract again, because the cached copy counts as stale at once.
  const second = show('2026-10-14');
  await waitFor(() => expect(cache.isFetching()).toBe(0));
  await waitFor(() =>
    expect(first.result.current).toMatchObject({ available: false, data: undefined }),
  );
  expect(second.result.current.available).toBe(false);
  // The one call is the first hook's; the second never got as far as asking.
  expect(getStaffActivityEnergy).toHaveBeenCalledOnce();
});

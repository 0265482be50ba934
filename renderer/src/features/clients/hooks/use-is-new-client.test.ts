/*
 * Checks when a client counts as new, by role, assignment and days since the contract began. The
 * contract is active in each case, so the answer can be true only through the two-week rule, never
 * through a pending status.
 */
import { addDays } from '@shared/days/civil-day';
import { renderHook, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { clientDay } from '@/hooks/use-client-day';
import { type PageRole, useAuthStore } from '@/stores/auth-store';
import { ok } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useIsNewClient } from './use-is-new-client';

signedIn();

const daysAgo = (days: number) => addDays(clientDay('mia').today, -days);

// The first two cases sit on either side of the limit. A start 13 days ago plus 14 days is
// tomorrow, so today still lies before it; a start 14 days ago gives today itself, which no longer
// counts.
it.each<[who: string, role: PageRole, coaches: boolean, days: number, isNew: boolean]>([
  ['their trainer on the fourteenth day', 'trainer', true, 13, true],
  ['their trainer after two weeks', 'trainer', true, 14, false],
  ['another trainer', 'trainer', false, 0, false],
  ['an owner who coaches them', 'owner', true, 0, true],
  ['an owner who looks in', 'owner', false, 0, false],
])('knows whether the setup comes first for %s', async (_, role, coaches, days, isNew) => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role });
  const items = [{ id: 'a', trainer_id: coaches ? ACCOUNT.userId : 'somebody' }];
  const getPageAdvanced = vi.fn(async () => ok({ items, total: 1 }));
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  const contract = { id: 'k', status: 'active', start_date: daysAgo(days) } as const;
  const { result } = renderHook(() => useIsNewClient('mia', contract), withCache());
  // The hook answers false before it knows the trainers, so a case that expects false could pass
  // without the assignments having been asked for.
  if (days < 14) await waitFor(() => expect(getPageAdvanced).toHaveBeenCalled());
  await waitFor(() => expect(result.current).toBe(isNew));
});

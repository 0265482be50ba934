/*
 * Checks how a span of days is turned into bulk skips: days under another contract are left out,
 * long spans are split, and the user hears of a refusal or a delay once. Spies take the place of
 * the bridge calls and decide how each of them ends.
 */
import { MAX_VACATION_DAYS } from '@shared/contracts/day-overrides';
import { eachDay } from '@shared/days/civil-day';
import { renderHook, waitFor } from '@testing-library/react';
import { toast } from 'sonner';
import { expect, it, vi } from 'vitest';
import { useClientContracts } from '@/hooks/use-client-contracts';
import type { ClientContract } from '@/lib/contract-name';
import { ipc } from '@/lib/ipc';
import { ok } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useExcuseUncoachedDays } from './use-excuse-uncoached-days';

signedIn();

it('excuses each day of a contract that was closed for years, but for those of another one', async () => {
  // March 2025 lies inside the closed span, so the excused days fall into two stretches.
  const other = { id: 'other', status: 'active', start_date: '2025-03-01', end_date: '2025-03-31' };
  vi.spyOn(ipc.clients, 'getClientContracts').mockResolvedValue(ok([other as ClientContract]));
  const excused: string[] = [];
  // Refuses a span longer than a vacation may last, so the days only arrive if the hook has split
  // them.
  vi.spyOn(ipc.dayOverrides, 'bulkSkip').mockImplementation(async ({ startDate, endDate }) => {
    const days = eachDay(startDate, endDate);
    if (days.length > MAX_VACATION_DAYS) return { success: false, created: 0, errors: [] };
    excused.push(...days);
    return { success: true, created: days.length, errors: [] };
  });
  const { result } = renderHook(
    () => ({ excuse: useExcuseUncoachedDays('kim'), read: useClientContracts('kim') }),
    withCache(),
  );
  const closed = { startDate: '2024-01-01', endDate: '2026-01-02' };
  // Until the contracts are read, the hook knows of no other one and would excuse March too.
  await waitFor(() => expect(result.current.read.isSuccess).toBe(true));
  await result.current.excuse('contract', closed);
  // 425 days before March and 277 after it: the 733 days of the span less 31. Neighbouring
  // vacations must leave no gap and share no day.
  expect(excused).toEqual([
    ...eachDay(closed.startDate, '2025-02-28'),
    ...eachDay('2025-04-01', closed.endDate),
  ]);
});

it('says that days could not be excused', async () => {
  // A refusal comes as an ordinary answer, not as a rejection, so the hook has to look at
  // `success`.
  const refusal = { success: false, created: 0, errors: ['2026-01-01/survey: API 403'] };
  vi.spyOn(ipc.dayOverrides, 'bulkSkip').mockResolvedValue(refusal);
  const shown = vi.spyOn(toast, 'error');
  const { result } = renderHook(() => useExcuseUncoachedDays('kim'), withCache());
  await result.current('contract', { startDate: '2026-01-01', endDate: '2026-01-01' });
  expect(shown).toHaveBeenCalledOnce();
});

it('says once that it happens later, however many spans of days there are', async () => {
  const queued = { success: true, created: 1, errors: [], queued: true };
  vi.spyOn(ipc.dayOverrides, 'bulkSkip').mockResolvedValue(queued);
  const { result } = renderHook(() => useExcuseUncoachedDays('kim'), withCache());
  await result.current('contract', { startDate: '2022-01-01', endDate: '2026-01-01' });
  // Not every entry in the list of toasts has a `type`, hence the check with `in`.
  const notices = toast.getToasts().filter((shown) => 'type' in shown && shown.type === 'info');
  expect(notices).toHaveLength(1);
});

import { eachDay } from '@shared/days/civil-day';
import { MAX_VACATION_DAYS } from '@shared/training/day-overrides';
import { renderHook } from '@testing-library/react';
import { toast } from 'sonner';
import { expect, it, vi } from 'vitest';
import { ipc } from '@/lib/ipc';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useExcuseUncoachedDays } from './use-excuse-uncoached-days';

signedIn();

it('excuses each day of a contract that was closed for years', async () => {
  const excused: string[] = [];
  vi.spyOn(ipc.dayOverrides, 'bulkSkip').mockImplementation(async ({ startDate, endDate }) => {
    const days = eachDay(startDate, endDate);
    if (days.length > MAX_VACATION_DAYS) return { success: false, created: 0, errors: [] };
    excused.push(...days);
    return { success: true, created: days.length, errors: [] };
  });
  const { result } = renderHook(() => useExcuseUncoachedDays(), withCache());
  const closed = { startDate: '2024-01-01', endDate: '2026-01-02' };
  await result.current('contract', closed);
  expect(excused).toEqual(eachDay(closed.startDate, closed.endDate));
});

it('says that days could not be excused', async () => {
  const refusal = { success: false, created: 0, errors: ['2026-01-01/survey: API 403'] };
  vi.spyOn(ipc.dayOverrides, 'bulkSkip').mockResolvedValue(refusal);
  const shown = vi.spyOn(toast, 'error');
  const { result } = renderHook(() => useExcuseUncoachedDays(), withCache());
  await result.current('contract', { startDate: '2026-01-01', endDate: '2026-01-01' });
  expect(shown).toHaveBeenCalledOnce();
});

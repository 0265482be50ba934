/*
 * Gives the mutations hook two failing answers of `bulkSkip` and counts the error toasts.
 */
import { renderHook } from '@testing-library/react';
import { toast } from 'sonner';
import { expect, it, vi } from 'vitest';
import { ipc } from '@/lib/ipc';
import { useDayOverrideMutations } from './use-day-override-mutations';

it('says that days could not be excused, which is no failure of the edit before', async () => {
  const refusal = { success: false, created: 0, errors: ['2026-01-01/survey: API 403'] };
  // The answers are used up in order: the first call resolves with a refusal, the second rejects.
  const write = vi.spyOn(ipc.dayOverrides, 'bulkSkip').mockResolvedValueOnce(refusal);
  write.mockRejectedValueOnce(new Error('Signed out'));
  const shown = vi.spyOn(toast, 'error');
  const { result } = renderHook(useDayOverrideMutations);
  const days = { startDate: '2026-01-01', endDate: '2026-01-01' };
  // The spy isn't reset between the rounds, so the expected count adds up: 1, then 2.
  for (const times of [1, 2]) {
    await result.current.excuse('contract', days);
    expect(shown).toHaveBeenCalledTimes(times);
  }
});

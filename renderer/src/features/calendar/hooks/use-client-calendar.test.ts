import { act, renderHook, waitFor } from '@testing-library/react';
import { toast } from 'sonner';
import { expect, it, onTestFinished, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { useClientCalendar } from './use-client-calendar';

it('composes no day from a failed read, and reports a move that could not be saved', async () => {
  const shown = vi.spyOn(toast, 'error').mockReturnValue(1);
  onTestFinished(() => shown.mockRestore());
  const failure = { success: false, error: 'The disk is full' };
  const update = vi.fn(async () => failure);
  const noRows = async () => ({ success: true, data: { items: [], total: 0 } });
  stubBridge({ clientActivityCalendarFacts: async () => failure });
  vi.stubGlobal('api', { entity: () => ({ getPage: noRows, getPageAdvanced: noRows, update }) });
  const { result } = renderHook(
    () => useClientCalendar('c', { from: '2026-08-03', to: '2026-08-09' }),
    withCache(),
  );
  await waitFor(() => expect(result.current.error).not.toBeNull());
  expect(result.current.days).toBeUndefined();

  shown.mockClear();
  act(() => result.current.reschedule('s', '2026-08-03'));
  await waitFor(() => expect(shown).toHaveBeenCalled());
  expect(update).toHaveBeenCalledWith('s', { scheduled_date: '2026-08-03T00:00:00.000Z' });
});

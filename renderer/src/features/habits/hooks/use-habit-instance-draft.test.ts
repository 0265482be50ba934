import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { saveAllWindowEditors } from '@/lib/editors/save-editors';
import { stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { toHabitCardVM } from '../lib/habit-records';
import { useHabitInstanceDraft } from './use-habit-instance-draft';

signedIn();

it("writes only what was edited, over what the client's app changed meanwhile", async () => {
  stubBridge();
  const update = vi.fn(async () => ({ success: true, data: null }));
  vi.stubGlobal('api', { entity: () => ({ update }) });
  const habit = toHabitCardVM({ id: 'h', name: 'Walk', start_date: '2026-06-01' }, null);
  const { result } = renderHook(() => useHabitInstanceDraft(habit, { onClose() {} }), {
    wrapper: withCache().wrapper,
  });
  act(() => result.current.draft.change({ name: 'Run', endDate: '2026-12-31' }));
  await act(() => saveAllWindowEditors());
  expect(update).toHaveBeenCalledWith('h', { name: 'Run', end_date: '2026-12-31' });
});

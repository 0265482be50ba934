/*
 * Saves an edit while the stored row differs from the one the form was opened with, and checks
 * both what reaches `update` and whether success is announced. The stubbed bridge answers every
 * `get` with the colleague's version of the row.
 */
import { act, renderHook } from '@testing-library/react';
import { toast } from 'sonner';
import { expect, it, vi } from 'vitest';
import { ok } from '@/test/page-bridge';
import { useKBList } from './use-kb-list';

// The user only changes the title, to "Sleep well". In the first case the colleague left the title
// alone, so it is written and one toast appears. In the second the colleague wrote "Rest": the
// update is empty, the title is passed on as lost, and no success is claimed.
it.each([
  ['Sleep', [{ title: 'Sleep well' }, undefined], 1],
  ['Rest', [{}, { title: 'Sleep well' }], 0],
])('replaces nothing that a colleague wrote meanwhile: "%s"', async (title, edit, saved) => {
  const told = vi.spyOn(toast, 'success').mockClear();
  const row = { id: 'a', title: 'Sleep', description: 'Old', sort_order: 0 };
  const writes = { create: vi.fn(), update: vi.fn(), remove: vi.fn() };
  // The description is "New" in both cases. The form still sends "Old", which must not be written
  // back, since the user never touched it.
  const theirs = { ...row, title, description: 'New' };
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(theirs) }) });
  const { result } = renderHook(() => useKBList('categories', undefined, [row], writes, () => []));
  act(() => result.current.openForm(row));
  await act(() => result.current.save({ title: 'Sleep well', description: 'Old' }));
  expect(writes.update.mock.calls).toEqual([['a', ...edit]]);
  expect(told).toHaveBeenCalledTimes(saved);
});

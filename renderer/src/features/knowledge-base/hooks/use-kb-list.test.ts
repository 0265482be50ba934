import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useKBList } from './use-kb-list';

it('writes only what was changed in the form, so that a text written meanwhile stays', async () => {
  const row = { id: 'a', title: 'Sleep', description: 'Old', sort_order: 0 };
  const writes = { create: vi.fn(), update: vi.fn(), remove: vi.fn() };
  const { result } = renderHook(() => useKBList('categories', undefined, [row], writes, () => []));
  act(() => result.current.openForm(row));
  await act(() => result.current.save({ title: 'Sleep well', description: 'Old' }));
  expect(writes.update.mock.calls).toEqual([[{ id: 'a', updates: { title: 'Sleep well' } }]]);
});

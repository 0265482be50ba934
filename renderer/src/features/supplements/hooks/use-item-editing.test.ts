import { renderHook } from '@testing-library/react';
import { act } from 'react';
import { expect, it, vi } from 'vitest';
import { toItemForm } from '../lib/item-form';
import type { EditorItemView } from '../lib/supplement-records';
import type { EditorRecord } from './use-editor-record';
import { useItemEditing } from './use-item-editing';

it('saves the whole dose as its form shows it, whatever the row has become meanwhile', async () => {
  const item: EditorItemView = {
    id: 'iron',
    name: 'Iron',
    brand: null,
    amount: 5,
    unit: 'mg',
    dosage: null,
    comment: null,
    category: null,
    rruleString: null,
    scheduledTimes: [],
  };
  const updateItem = vi.fn();
  const recordWith = (stored: EditorItemView): EditorRecord => ({
    id: 'plan',
    mode: 'plan',
    read: { isLoading: false, error: null, refetch() {}, readAt: 1 },
    stored: { name: 'Winter', items: [stored] },
    header: {},
    firstDay: null,
    saveHeader: vi.fn(),
    createItem: vi.fn(),
    updateItem,
    deleteItem: vi.fn(),
  });
  const usage = { saved() {}, targetEdited() {} };
  const { result, rerender } = renderHook((record) => useItemEditing(record, usage), {
    initialProps: recordWith(item),
  });
  act(() => result.current.setForm({ item }));
  rerender(recordWith({ ...item, unit: 'ml' }));
  const initial = toItemForm(item, 'en');
  await act(() => result.current.save({ ...initial, amount: '10' }, initial));
  expect(updateItem).toHaveBeenCalledWith('iron', { amount: 10, unit: 'mg', dosage: null });
});

/*
 * Drives the header draft through its public path, typing and then flushing, and checks when a
 * flush may report success. A blank name and a failed read must both reject and keep the draft,
 * and the later save must still send what was typed.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import type { EditorRecord } from './use-editor-record';
import { useHeaderDraft } from './use-header-draft';

it('refuses to call a draft saved while its name is wrong or its record unreadable', async () => {
  const saveHeader = vi.fn();
  const record: EditorRecord = {
    id: 'template',
    mode: 'template',
    read: { isLoading: false, error: null, refetch() {}, readAt: 1 },
    stored: { name: 'Winter', items: [] },
    header: { name: 'Winter', description: '' },
    firstDay: null,
    saveHeader,
    createItem: vi.fn(),
    updateItem: vi.fn(),
    deleteItem: vi.fn(),
  };
  const usage = { saved() {}, targetEdited() {} };
  const { result, rerender } = renderHook((shown) => useHeaderDraft(shown, usage), {
    initialProps: record,
  });
  const type = (value: string) => act(() => result.current('name').onChange({ target: { value } }));
  // Maps the flush to a word, so that a rejection can be compared like a result instead of failing
  // the test.
  const save = () =>
    act(() =>
      flushPendingEditorWrite('template').then(
        () => 'saved',
        () => 'kept',
      ),
    );

  type(' ');
  expect(await save()).toBe('kept');
  type(' Summer ');
  // Only the read fails; the stored template is still there. This shows that the error alone is
  // enough to block a save.
  rerender({ ...record, read: { ...record.read, error: new Error('Unreadable') } });
  expect(await save()).toBe('kept');
  rerender(record);
  expect(await save()).toBe('saved');
  // The two refused attempts must not have reached saveHeader. The single call carries the trimmed
  // name beside the header it started from.
  expect(saveHeader.mock.calls).toEqual([
    [
      { name: 'Summer', description: '' },
      { name: 'Winter', description: '' },
    ],
  ]);
});

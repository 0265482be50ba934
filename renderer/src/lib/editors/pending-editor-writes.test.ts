import { expect, it, vi } from 'vitest';
import { flushPendingEditorWrite, registerPendingEditorWrite } from './pending-editor-writes';

it('flushes every editor of a row, also after a later one has closed', async () => {
  const [inPanel, inTab, ofOtherRow] = [vi.fn(), vi.fn(), vi.fn()];
  registerPendingEditorWrite('plan', inPanel);
  registerPendingEditorWrite('other', ofOtherRow);
  const closeTab = registerPendingEditorWrite('plan', inTab);
  await flushPendingEditorWrite('plan');
  closeTab();
  await flushPendingEditorWrite('plan');
  expect([inPanel, inTab, ofOtherRow].map(({ mock }) => mock.calls.length)).toEqual([2, 1, 0]);
});

import { act, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useCommandPaletteStore } from '@/stores/command-palette-store';
import { useUndoStore } from '@/stores/undo-store';
import { useUndoShortcuts } from './use-global-shortcuts';

it('offers to undo and redo only what there is', async () => {
  renderHook(useUndoShortcuts);
  const { getFilteredCommands } = useCommandPaletteStore.getState();
  const offered = () => getFilteredCommands().map(({ id }) => id);
  expect(offered()).toEqual([]);
  act(() => useUndoStore.getState().pushUndo({ label: 'a', undo() {}, redo() {} }));
  expect(offered()).toEqual(['edit:undo']);
  await act(useUndoStore.getState().undo);
  expect(offered()).toEqual(['edit:redo']);
});

/*
 * Runs the two shortcut hooks against the real stores, driving one through the undo store and the
 * other through key events.
 */
import { act, fireEvent, renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { useCommandPaletteStore } from '@/stores/command-palette-store';
import { openTab, useLayoutStore } from '@/stores/layout-store';
import { useUndoStore } from '@/stores/undo-store';
import { useGlobalShortcuts, useUndoShortcuts } from './use-global-shortcuts';

it('offers to undo and redo only what there is', async () => {
  renderHook(useUndoShortcuts);
  const { getFilteredCommands } = useCommandPaletteStore.getState();
  const offered = () => getFilteredCommands().map(({ id }) => id);
  // Nothing has been pushed yet, so neither command may be offered.
  expect(offered()).toEqual([]);
  act(() => useUndoStore.getState().pushUndo({ label: 'a', undo() {}, redo() {} }));
  expect(offered()).toEqual(['edit:undo']);
  await act(useUndoStore.getState().undo);
  expect(offered()).toEqual(['edit:redo']);
});

it('closes one tab while Ctrl+W is held', async () => {
  const ids = () => Object.keys(useLayoutStore.getState().tabs);
  for (const id of ['a', 'b', 'c']) openTab({ id, type: 'help', title: id, params: {} });
  renderHook(useGlobalShortcuts);
  // The first event is a fresh press and closes 'c'; the two repeats that a held key sends must
  // leave 'a' and 'b' open.
  for (const repeat of [false, true, true])
    await act(async () => fireEvent.keyDown(document.body, { key: 'w', ctrlKey: true, repeat }));
  expect(ids()).toEqual(['a', 'b']);
});

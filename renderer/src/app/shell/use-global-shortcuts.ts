/*
 * Binds the application's keys to actions of the layout and undo stores. One hook covers sidebars,
 * panels and tabs; the other covers undo and redo, which it also offers in the command palette.
 * Both read the stores through `getState`, so they don't subscribe the component that calls them.
 */
import { useKeyboard } from '@/hooks/use-keyboard';
import { usePaletteCommands } from '@/hooks/use-palette-commands';
import { requestCloseTab } from '@/lib/editors/close-tabs';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import type { PaletteCommand } from '@/stores/command-palette-store';
import { useLayoutStore } from '@/stores/layout-store';
import { useUndoStore } from '@/stores/undo-store';

/**
 * Called at each key press, so the handlers below act on the layout as it is then, not as it was
 * at the last render.
 */
const layout = useLayoutStore.getState;
const nextTab = () => layout().cycleTab(1);
const previousTab = () => layout().cycleTab(-1);

/** Held a moment too long, the keys would close one tab after another. */
function closeActiveTab({ repeat }: KeyboardEvent): void {
  const tab = activeTabOf(layout());
  // Without an active tab the key does nothing.
  if (tab && !repeat) void requestCloseTab(tab.id);
}

export function useGlobalShortcuts(): void {
  const { toggleSidebar, toggleBottomPanel, toggleRightSidebar } = layout();
  useKeyboard('ctrl+b', toggleSidebar, { label: 'Toggle Sidebar', category: 'Layout' });
  useKeyboard('ctrl+w', closeActiveTab, { label: 'Close Tab', category: 'Tabs' });
  useKeyboard('ctrl+tab', nextTab, { label: 'Next Tab', category: 'Tabs' });
  useKeyboard('ctrl+shift+tab', previousTab, { label: 'Previous Tab', category: 'Tabs' });
  useKeyboard('alt+arrowright', nextTab, { label: 'Next Tab (Alt)', category: 'Tabs' });
  useKeyboard('alt+arrowleft', previousTab, { label: 'Previous Tab (Alt)', category: 'Tabs' });
  useKeyboard('ctrl+j', toggleBottomPanel, { label: 'Toggle Bottom Panel', category: 'Layout' });
  useKeyboard('ctrl+shift+b', toggleRightSidebar, {
    label: 'Toggle Right Sidebar',
    category: 'Layout',
  });
}

/**
 * The key combinations are written out here and again in `useUndoShortcuts`; the two have to
 * agree.
 */
function createUndoCommands(): PaletteCommand[] {
  const { undo, redo, canUndo, canRedo } = useUndoStore.getState();
  const category = 'Edit';
  return [
    {
      id: 'edit:undo',
      label: 'Undo',
      category,
      icon: 'time-past',
      shortcut: 'ctrl+z',
      isAvailable: canUndo,
      handler: undo,
    },
    {
      id: 'edit:redo',
      label: 'Redo',
      category,
      icon: 'rotate',
      shortcut: 'ctrl+shift+z',
      isAvailable: canRedo,
      handler: redo,
    },
  ];
}

export function useUndoShortcuts(): void {
  // The function stands outside the hook, so every render passes the same one.
  usePaletteCommands(createUndoCommands);
  const { undo, redo } = useUndoStore.getState();
  useKeyboard('ctrl+z', undo, { label: 'Undo', category: 'Edit' });
  useKeyboard('ctrl+shift+z', redo, { label: 'Redo', category: 'Edit' });
}

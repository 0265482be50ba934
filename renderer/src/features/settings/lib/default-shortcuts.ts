/*
 * Lists the app's keyboard shortcuts as data for display, with the text keys for their action and
 * category and the keys to press. The labels of the modifier key are chosen once, when the module
 * loads.
 */
import { isMac } from '@/lib/ipc';
import type { words } from '../pages/keyboard-shortcuts-page.words';

/**
 * Only the type of the texts is used, so an action or category without a text fails to compile.
 */
type Texts = typeof words.settings.keyboard;

/**
 * For example, 'undo' in 'editing' with Ctrl and Z gives the text key
 * `settings.keyboard.actions.undo` and the keys Ctrl, Z. The `as const` keeps the text keys as
 * exact types instead of plain strings.
 */
const shortcut = (
  id: string,
  category: keyof Texts['categories'],
  action: keyof Texts['actions'],
  ...keys: string[]
) => ({
  id,
  actionKey: `settings.keyboard.actions.${action}` as const,
  categoryKey: `settings.keyboard.categories.${category}` as const,
  keys,
});

const MOD = isMac ? '⌘' : 'Ctrl';

/** A reference only: the shell and the text fields bind these, and a row here binds nothing. */
export const DEFAULT_SHORTCUTS = [
  shortcut('cmd-palette', 'navigation', 'cmdPalette', MOD, 'K'),
  shortcut('search', 'navigation', 'search', MOD, 'Shift', 'F'),
  shortcut('toggle-sidebar', 'navigation', 'toggleSidebar', MOD, 'B'),
  shortcut('toggle-right-sidebar', 'navigation', 'toggleRightSidebar', MOD, 'Shift', 'B'),
  shortcut('toggle-bottom-panel', 'navigation', 'toggleBottomPanel', MOD, 'J'),
  shortcut('close-tab', 'tabs', 'closeTab', MOD, 'W'),
  // macOS keeps Command+Tab for itself, so these two use Control everywhere.
  shortcut('next-tab', 'tabs', 'nextTab', 'Ctrl', 'Tab'),
  shortcut('prev-tab', 'tabs', 'prevTab', 'Ctrl', 'Shift', 'Tab'),
  shortcut('next-tab-alt', 'tabs', 'nextTabAlt', 'Alt', '→'),
  shortcut('prev-tab-alt', 'tabs', 'prevTabAlt', 'Alt', '←'),
  shortcut('undo', 'editing', 'undo', MOD, 'Z'),
  shortcut('redo', 'editing', 'redo', MOD, 'Shift', 'Z'),
  shortcut('select-all', 'editing', 'selectAll', MOD, 'A'),
  shortcut('copy', 'editing', 'copy', MOD, 'C'),
  shortcut('paste', 'editing', 'paste', MOD, 'V'),
  shortcut('cut', 'editing', 'cut', MOD, 'X'),
] as const;

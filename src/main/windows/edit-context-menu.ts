/*
 * Builds a translated edit menu whenever a page asks for its context menu, and carries out the
 * chosen entry on that page. One list supplies the labels, the order and the actions: the popup
 * answers with a position, which is looked up in the same list.
 */
import { logger } from '../logger';
import type { DesktopWindow, EditAction } from '../platform/desktop';
import { shownLanguage } from '../services/shown-language';

const ENTRIES: readonly (
  | { readonly action: EditAction; readonly de: string; readonly en: string }
  | 'separator'
)[] = [
  { action: 'undo', de: 'Rückgängig', en: 'Undo' },
  { action: 'redo', de: 'Wiederholen', en: 'Redo' },
  'separator',
  { action: 'cut', de: 'Ausschneiden', en: 'Cut' },
  { action: 'copy', de: 'Kopieren', en: 'Copy' },
  { action: 'paste', de: 'Einfügen', en: 'Paste' },
  'separator',
  { action: 'selectAll', de: 'Alles auswählen', en: 'Select All' },
];

/**
 * These act on selected text, so they need a selection in addition to the page's own permission.
 */
const NEEDS_SELECTION: readonly EditAction[] = ['cut', 'copy'];

/** Gives a window's page the usual edit menu. */
export function attachContextMenu({ page }: DesktopWindow): void {
  page.on('context-menu', async ({ x, y, selectedText, can }) => {
    const language = shownLanguage();
    // Selected white space alone counts as no selection.
    const hasSelection = selectedText.trim() !== '';
    // Separators keep their places in the menu. Dropping them would shift the positions that
    // `popupMenu` returns.
    const menu = ENTRIES.map((entry) =>
      entry === 'separator'
        ? entry
        : {
            label: entry[language],
            enabled: can[entry.action] && (hasSelection || !NEEDS_SELECTION.includes(entry.action)),
          },
    );
    try {
      // Position 5 is 'paste', as separators count. A menu closed without a choice gives null,
      // then -1, which finds no entry.
      const chosen = ENTRIES[(await page.popupMenu(menu, { x, y })) ?? -1];
      if (chosen && chosen !== 'separator') await page.editAction(chosen.action);
    } catch (error) {
      // The page may be gone by the time the menu closes, and a failure is then not worth a
      // warning.
      if (!page.destroyed) logger.warn('[Windows] The edit menu failed:', error);
    }
  });
}

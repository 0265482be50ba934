import { useState } from 'react';
import type { TabParams } from '@/lib/tabs/tab';

/** The open editor; without an id it makes a new template. A new `key` starts its form afresh. */
type Selection = { readonly id: string | undefined; readonly key: string } | null;

const editorOf = (id?: string): Selection => ({ id, key: crypto.randomUUID() });
const selectionOf = ({ templateId }: TabParams) => (templateId ? editorOf(templateId) : null);

/** Follows the page's controls and the sidebar, but leaves unsaved changes only on `discard`. */
export function useTemplateSelection(params: TabParams) {
  const [shown, setShown] = useState(() => selectionOf(params));
  const [wanted, setWanted] = useState(shown);
  const [isDirty, setDirty] = useState(false);
  const [applied, setApplied] = useState(params);
  if (params !== applied) {
    setApplied(params);
    if (!shown?.id || shown.id !== params.templateId) setWanted(selectionOf(params));
  }
  if (wanted !== shown && !isDirty) setShown(wanted);

  function replace(next: Selection): void {
    setDirty(false);
    setWanted(next);
  }
  return {
    shown,
    isLeavingDraft: wanted !== shown && isDirty,
    isDirty,
    setDirty,
    open: (id?: string) => setWanted(editorOf(id)),
    close: () => setWanted(null),
    stay: () => setWanted(shown),
    discard: () => replace(wanted === shown ? null : wanted),
    saved: (id: string) => replace(editorOf(id)),
  };
}

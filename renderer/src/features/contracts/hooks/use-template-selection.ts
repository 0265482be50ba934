import { useEffect, useState } from 'react';
import type { TabParams } from '@/lib/tabs/tab';
import { screenTab } from '@/lib/tabs/tab-requests';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { openTab } from '@/stores/layout-store';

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

  // The sidebar marks the template that the tab's params name. A new one has no name there yet.
  const isNamed = shown?.id === params.templateId || (shown !== null && !shown.id);
  const isOutdated = wanted === shown && !isNamed && !getWindowMode().isDetached;
  const shownId = shown?.id;
  useEffect(() => {
    if (!isOutdated) return;
    const named: TabParams = shownId ? { templateId: shownId } : {};
    openTab(screenTab('contract-templates', 'contracts.templates.title', named));
  }, [isOutdated, shownId]);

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

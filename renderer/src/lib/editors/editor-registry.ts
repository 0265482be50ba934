import type { Release } from '@shared/core/release';
import { create } from 'zustand';
import { onAccountReset } from '@/stores/account-reset';

/** Lets the user copy or discard a draft that can't be saved. */
export interface DraftRecovery {
  getDraft(): string;
  /** Returns false when the draft can no longer be dropped safely. */
  discard(): boolean;
  /** Hands the draft to the window that its tab moves into. The release takes it back. */
  carry?: (() => Release) | undefined;
}

export interface Editor {
  readonly tabId: string | null;
  /** It closes when another contract is chosen. */
  readonly endsWithContract?: boolean;
  readonly recovery: DraftRecovery | undefined;
  isDirty(): boolean;
  /** Rejects with a message for the user when the draft can't be saved. */
  save(): Promise<unknown>;
}

const editors = new Set<Editor>();

/** By tab id, whether one of its editors is dirty. A tab without editors has no entry. */
export const useEditorDirtyFlags = create<{ readonly tabs: Readonly<Record<string, boolean>> }>(
  () => ({ tabs: {} }),
);

export const allEditors = (): Editor[] => [...editors];

export const editorsOfTabs = (tabIds: readonly string[]): Editor[] =>
  allEditors().filter(({ tabId }) => tabId !== null && tabIds.includes(tabId));

/** False also for an editor that has been unmounted meanwhile. */
export const holdsDraft = (editor: Editor): boolean => editors.has(editor) && editor.isDirty();

/** One that is gone may have left its draft to the question about it. */
export const isSettled = (editor: Editor): boolean => editors.has(editor) && !editor.isDirty();

export const hasDirtyTabEditors = (tabId: string): boolean =>
  editorsOfTabs([tabId]).some(holdsDraft);

export function publishDirtyFlag(tabId: string | null): void {
  if (tabId === null) return;
  const { [tabId]: before, ...others } = useEditorDirtyFlags.getState().tabs;
  const now = editorsOfTabs([tabId]).length > 0 ? hasDirtyTabEditors(tabId) : undefined;
  if (now === before) return;
  useEditorDirtyFlags.setState({ tabs: now === undefined ? others : { ...others, [tabId]: now } });
}

export function registerEditor(editor: Editor): () => void {
  editors.add(editor);
  return () => {
    editors.delete(editor);
    publishDirtyFlag(editor.tabId);
  };
}

// Synchronously, not when React unmounts them: a dirty editor would keep its window open past the
// sign-out.
onAccountReset(() => {
  editors.clear();
  useEditorDirtyFlags.setState({ tabs: {} });
});

import { create } from 'zustand';
import { i18n } from '@/i18n';
import { tabLabel } from '@/lib/tabs/tab';
import { onAccountReset } from '@/stores/account-reset';
import { useLayoutStore } from '@/stores/layout-store';
import { type Editor, holdsDraft, isSettled, useEditorDirtyFlags } from './editor-registry';

export interface CloseRecoveryRequest {
  readonly items: readonly { readonly title: string; readonly text: string }[];
  readonly canDiscard: boolean;
  /** Returns false, and stays open, when a draft is no longer the one that the user was shown. */
  finish(discard: boolean): boolean;
}

/** The open prompt about drafts that could not be saved. */
export const useEditorCloseRecovery = create<{ readonly request: CloseRecoveryRequest | null }>(
  () => ({ request: null }),
);

/** While true, an editor that unmounts must keep its typing draft for the dialog. */
export const editorCloseRecoveryActive = (): boolean =>
  useEditorCloseRecovery.getState().request !== null;

interface Snapshot {
  readonly editor: Editor;
  /** Undefined when the editor offers no recovery. */
  readonly text: string | undefined;
}

function discardDrafts(snapshots: readonly Snapshot[]): boolean {
  const drafts = snapshots.filter(({ editor }) => holdsDraft(editor));
  const isAsShown = ({ editor, text }: Snapshot) =>
    text !== undefined && editor.recovery?.getDraft() === text;
  return drafts.every(isAsShown) && drafts.every(({ editor }) => editor.recovery?.discard());
}

function titleOf({ tabId }: Editor): string {
  const tab = useLayoutStore.getState().tabs[tabId ?? ''];
  return tab ? tabLabel(tab) : i18n.t('common.unsavedDraftTitle');
}

/** Asks the user about these editors' drafts. Resolves true once they are discarded. */
export function askToDiscard(editors: readonly Editor[]): Promise<boolean> {
  if (editorCloseRecoveryActive()) return Promise.resolve(false);
  const snapshots = editors.map((editor) => ({ editor, text: editor.recovery?.getDraft() }));
  return new Promise((resolve) => {
    const request: CloseRecoveryRequest = {
      items: snapshots.map(({ editor, text = '' }) => ({ title: titleOf(editor), text })),
      canDiscard: snapshots.every(({ text }) => text !== undefined),
      finish(discard) {
        if (discard && !discardDrafts(snapshots)) return false;
        release();
        useEditorCloseRecovery.setState({ request: null });
        resolve(discard);
        return true;
      },
    };
    useEditorCloseRecovery.setState({ request });
    // An upload that ends meanwhile leaves nothing to ask about. Its outcome is in the window, which
    // therefore stays.
    const release = useEditorDirtyFlags.subscribe(() => {
      if (editors.every(isSettled)) request.finish(false);
    });
  });
}

onAccountReset(() => useEditorCloseRecovery.getState().request?.finish(false));

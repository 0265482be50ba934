import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { i18n } from '@/i18n';
import { editorCloseRecoveryActive } from '@/lib/editors/close-recovery';

/** Passed by hosts whose set tables take part in saving before a close. */
export interface SetDraftRecoveryScope {
  readonly sourceId: string;
  /** The host can't write its source at present. */
  readonly unavailable: boolean;
  /** Whether the editor still shows the source that it was opened on. */
  isCurrent(): boolean;
}

/**
 * Keeps text that a cell can't read from being dropped silently by a close; what it can read is
 * committed with every keystroke. Returns the cell's blur action, which ends the draft.
 */
export function useRawFieldRecovery(
  unread: string | null,
  canonical: string,
  endDraft: () => void,
  scope: SetDraftRecoveryScope | undefined,
): () => void {
  useWindowCloseSave(
    () => scope !== undefined && unread !== null,
    () => Promise.reject(new Error(i18n.t('workouts.setEditor.uncommitted'))),
    scope && {
      getDraft: () =>
        JSON.stringify(
          {
            kind: 'workout-prescription-input',
            sourceId: scope.sourceId,
            text: unread,
            parsed: canonical,
          },
          null,
          2,
        ),
      discard() {
        if (scope.isCurrent()) endDraft();
        return scope.isCurrent();
      },
    },
  );
  return () => {
    // The recovery dialog takes the focus, and must still find the text that it asks about.
    if (!scope || !(scope.unavailable || editorCloseRecoveryActive())) endDraft();
  };
}

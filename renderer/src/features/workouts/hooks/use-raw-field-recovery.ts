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

/** Keeps a cell's half-typed text from being dropped silently by a close. Returns its blur action. */
export function useRawFieldRecovery(
  draft: string | null,
  canonical: string,
  setDraft: (draft: null) => void,
  scope: SetDraftRecoveryScope | undefined,
): () => void {
  useWindowCloseSave(
    () => scope !== undefined && draft !== null && draft !== canonical,
    () => Promise.reject(new Error(i18n.t('workouts.setEditor.uncommitted'))),
    scope && {
      getDraft: () =>
        JSON.stringify(
          {
            kind: 'workout-prescription-input',
            sourceId: scope.sourceId,
            text: draft,
            parsed: canonical,
          },
          null,
          2,
        ),
      discard() {
        if (scope.isCurrent()) setDraft(null);
        return scope.isCurrent();
      },
    },
  );
  return () => {
    // The recovery dialog takes the focus, and must still find the text that it asks about.
    if (!scope || !(scope.unavailable || editorCloseRecoveryActive())) setDraft(null);
  };
}

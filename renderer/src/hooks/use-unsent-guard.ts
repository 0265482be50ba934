import { i18n } from '@/i18n';
import { useWindowCloseSave } from './use-window-close-save';

interface Unsent {
  readonly isUnsent: boolean;
  /** Why closing has to wait, as a sentence. */
  readonly reason?: string;
  /** What the user can copy before discarding; a recording has none. */
  readonly text?: string;
  readonly discard: () => void;
}

/** Closing must neither lose what was written nor send it on the user's behalf, so it asks. */
export function useUnsentGuard({ isUnsent, reason, text = '', discard }: Unsent): void {
  useWindowCloseSave(
    () => isUnsent,
    () => Promise.reject(new Error(reason ?? i18n.t('common.unsavedEditorBlocked'))),
    {
      getDraft: () => text,
      discard() {
        discard();
        return true;
      },
    },
  );
}

import { i18n } from '@/i18n';
import { useHeldDialog } from './use-held-dialog';
import { useWindowCloseSave } from './use-window-close-save';

interface Unsent {
  readonly isUnsent: boolean;
  /** Why closing has to wait, as a sentence. */
  readonly reason?: string;
  /** What the user can copy before discarding; a recording has none. */
  readonly text?: string;
  readonly discard: () => void;
}

/** Stands in for saving where closing has to ask. */
export const refuseToClose = (reason?: string): Promise<never> =>
  Promise.reject(new Error(reason ?? i18n.t('common.unsavedEditorBlocked')));

/**
 * Closing must neither lose what was written nor send it on the user's behalf, so it asks. A dialog
 * around it closes only by its buttons.
 */
export function useUnsentGuard({ isUnsent, reason, text = '', discard }: Unsent): void {
  useHeldDialog(isUnsent);
  useWindowCloseSave(
    () => isUnsent,
    () => refuseToClose(reason),
    {
      getDraft: () => text,
      discard() {
        discard();
        return true;
      },
    },
  );
}

/**
 * The same for a form that only its user may submit: closing asks once something is typed. Returns
 * whether it is.
 */
export function useTypedTextGuard(
  fields: readonly (string | null | undefined)[],
  discard: () => void,
): boolean {
  const text = fields.flatMap((field) => field?.trim() || []).join('\n');
  const isUnsent = text !== '';
  useUnsentGuard({ isUnsent, text, discard });
  return isUnsent;
}

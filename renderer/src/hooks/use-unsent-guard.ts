import { useEffect, useRef } from 'react';
import { i18n } from '@/i18n';
import { useHeldDialog } from './use-held-dialog';
import { useWindowCloseSave } from './use-window-close-save';

interface Unsent {
  readonly isUnsent: boolean;
  /** The user has submitted it: closing waits for the outcome. */
  readonly isSending: boolean;
  /** Why closing has to wait, as a sentence. */
  readonly reason?: string;
  /** What the user can copy before discarding; a recording has none. */
  readonly text?: string;
  readonly discard: () => void;
}

/** Stands in for saving where closing has to ask. */
export const refuseToClose = (reason?: string): Promise<never> =>
  Promise.reject(new Error(reason ?? i18n.t('common.unsavedEditorBlocked')));

/** Returns what waits for a submission under way; it resolves to whether anything is still unsent. */
function useOutcome(isSending: boolean, isUnsent: boolean): () => Promise<boolean> {
  const waiting = useRef(new Set<(isUnsent: boolean) => void>());
  useEffect(() => {
    if (isSending) return;
    const settle = () => {
      for (const resolve of waiting.current) resolve(isUnsent);
      waiting.current.clear();
    };
    if (!isUnsent) return settle();
    // The submission may end a moment before its form is cleared or closed.
    const timer = setTimeout(settle);
    return () => clearTimeout(timer);
  });
  useEffect(() => {
    const left = waiting.current;
    // A form that is gone was sent.
    return () => {
      for (const resolve of left) resolve(false);
    };
  }, []);
  return async () =>
    isSending ? new Promise((resolve) => waiting.current.add(resolve)) : isUnsent;
}

/**
 * Closing must neither lose what was written nor send it on the user's behalf, so it asks. A dialog
 * around it closes only by its buttons.
 */
export function useUnsentGuard({ isUnsent, isSending, reason, text = '', discard }: Unsent): void {
  useHeldDialog(isUnsent);
  const outcome = useOutcome(isSending, isUnsent);
  useWindowCloseSave(
    () => isUnsent,
    async () => {
      if (await outcome()) await refuseToClose(reason);
    },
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
  isSending: boolean,
): boolean {
  const text = fields.flatMap((field) => field?.trim() || []).join('\n');
  const isUnsent = text !== '';
  useUnsentGuard({ isUnsent, isSending, text, discard });
  return isUnsent;
}

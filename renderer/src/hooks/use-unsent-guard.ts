import { useLayoutEffect, useReducer, useRef } from 'react';
import { flushSync } from 'react-dom';
import { i18n } from '@/i18n';
import type { DraftRecovery } from '@/lib/editors/editor-registry';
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
  readonly carry?: DraftRecovery['carry'];
}

/** Stands in for saving where closing has to ask. */
export const refuseToClose = (reason?: string): Promise<never> =>
  Promise.reject(new Error(reason ?? i18n.t('errors.unsavedEditors')));

/**
 * Closing must neither lose what was written nor send it on the user's behalf, so it asks. A dialog
 * around it closes only by its buttons.
 */
export function useUnsentGuard({
  isUnsent,
  isSending,
  reason,
  text = '',
  discard,
  carry,
}: Unsent): void {
  useHeldDialog(isUnsent);
  // Null once the form is gone, which was sent then.
  const latest = useRef<Pick<Unsent, 'isUnsent' | 'isSending'> & { next: Promise<void> }>(null);
  useLayoutEffect(() => {
    let isOver = () => {};
    const next = new Promise<void>((resolve) => {
      isOver = resolve;
    });
    latest.current = { isUnsent, isSending, next };
    return () => {
      latest.current = null;
      isOver();
    };
  }, [isUnsent, isSending]);
  const [, renderAgain] = useReducer((renders: number) => renders + 1, 0);

  /** Resolves while nothing is being sent, with all that was changed before on screen. */
  async function settled(): Promise<void> {
    await new Promise((resolve) => setTimeout(resolve));
    flushSync(renderAgain);
    while (latest.current?.isSending) await latest.current.next;
  }
  useWindowCloseSave(
    () => isUnsent,
    async () => {
      await settled();
      // A mutation's end is rendered before the emptied or closed form that it leads to.
      await settled();
      if (latest.current?.isUnsent) await refuseToClose(reason);
    },
    {
      getDraft: () => text,
      carry,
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

import { useLayoutEffect, useReducer, useRef } from 'react';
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
  // Null once the form is gone, which was sent then.
  const latest = useRef<{ isUnsent: boolean }>(null);
  const waiting = useRef(new Set<() => void>());
  const [renders, renderAgain] = useReducer((count: number) => count + 1, 0);
  useLayoutEffect(() => {
    latest.current = { isUnsent };
    return () => {
      latest.current = null;
    };
  }, [isUnsent]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each requested render counts
  useLayoutEffect(() => {
    if (isSending) return;
    for (const resolve of waiting.current) resolve();
    waiting.current.clear();
  }, [isSending, renders]);
  useLayoutEffect(() => {
    const left = waiting.current;
    return () => {
      for (const resolve of left) resolve();
    };
  }, []);

  /** Resolves while nothing is being sent, with all that was changed before on screen. */
  const settled = () =>
    new Promise<void>((resolve) => {
      if (!latest.current) return resolve();
      waiting.current.add(resolve);
      setTimeout(renderAgain);
    });
  return async () => {
    await settled();
    // A mutation's end is rendered before the emptied or closed form that it leads to.
    await settled();
    return latest.current?.isUnsent ?? false;
  };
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

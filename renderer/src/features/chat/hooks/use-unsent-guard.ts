import { useWindowCloseSave } from '@/hooks/use-window-close-save';
import { i18n } from '@/i18n';

interface Unsent {
  readonly isUnsent: boolean;
  /** What the user can copy before discarding; a recording has none. */
  readonly text?: string;
  readonly discard: () => void;
}

/** Closing must neither lose a message nor send it on the user's behalf, so it asks. */
export function useUnsentGuard({ isUnsent, text = '', discard }: Unsent): void {
  useWindowCloseSave(
    () => isUnsent,
    () => Promise.reject(new Error(i18n.t('chat.composer.unsent'))),
    {
      getDraft: () => text,
      discard() {
        discard();
        return true;
      },
    },
  );
}

import type { LostWords } from '@shared/bridge/members/page-storage';
import { releaseAll } from '@shared/core/release';
import { useEffect } from 'react';
import { i18n } from '@/i18n';
import { setLogoutSaveLease } from '@/lib/editors/close-tabs';
import { saveAllWindowEditors } from '@/lib/editors/save-editors';
import { unsavedTexts } from '@/lib/editors/typed-words';
import { showErrorToast } from '@/lib/feedback';
import { WordedError } from '@/lib/friendly-error';
import { event, request } from '@/lib/ipc/bridge-calls';
import { forgetTypedWords } from './use-typed-words';

const onSaveRequest = event('onEditorSaveRequest');
const onSaveRelease = event('onEditorSaveRelease');
const completeSave = request('completeEditorSave');

/**
 * Shorter than the main process waits: one save that hangs must not cost the others their texts,
 * which only a reply can rescue.
 */
const SAVE_LIMIT_MS = 7000;

const saveInTime = (): Promise<boolean> =>
  Promise.race([
    saveAllWindowEditors().catch(() => false),
    new Promise<false>((resolve) => setTimeout(resolve, SAVE_LIMIT_MS, false)),
  ]);

const swallow = (press: KeyboardEvent): void => {
  press.preventDefault();
  press.stopImmediatePropagation();
};

/** Makes the page deaf, so that nothing is edited between the save and the sign-out. */
function holdPage(): () => void {
  const wasInert = document.body.inert;
  setLogoutSaveLease(true);
  document.body.inert = true;
  window.addEventListener('keydown', swallow, { capture: true });
  return () => {
    setLogoutSaveLease(false);
    document.body.inert = wasInert;
    window.removeEventListener('keydown', swallow, { capture: true });
  };
}

/** An editor can't focus its own field while the page is inert, or its tab hidden. */
function focusRefusedField(): void {
  const fields = document.querySelectorAll<HTMLElement>('[aria-invalid="true"]');
  [...fields].find((field) => !field.closest('[hidden]'))?.focus();
}

/** Saves this window's editors when the main process asks, which it does before every sign-out. */
export function useLogoutEditorSave(): void {
  useEffect(() => {
    let lease: { readonly id: string; readonly release: () => void } | null = null;
    const release = () => {
      lease?.release();
      lease = null;
    };
    /** A refused response means that the main process no longer waits for one. */
    const report = (id: string, ...outcome: [saved: boolean, unsaved?: LostWords]) =>
      void completeSave(id, ...outcome).catch(() => {});

    const serve = async (id: string) => {
      if (lease) return report(id, false);
      lease = { id, release: holdPage() };
      const saved = await saveInTime();
      if (lease?.id !== id) return;
      if (saved) {
        forgetTypedWords();
        return report(id, true);
      }
      // A session that ends all the same keeps them for its user.
      const unsaved = unsavedTexts();
      release();
      setTimeout(focusRefusedField);
      // The sign-out may have been asked for in another window, which this one now covers.
      showErrorToast(new WordedError(i18n.t('errors.unsavedEditors')));
      report(id, false, unsaved);
    };

    return releaseAll([
      onSaveRequest((id) => void serve(id)),
      onSaveRelease((id) => {
        if (lease?.id === id) release();
      }),
      event('onAuthLogout')(release),
      release,
    ]);
  }, []);
}

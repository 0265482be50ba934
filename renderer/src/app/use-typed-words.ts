import { TYPED_WORDS } from '@shared/bridge/members/page-storage';
import { asArray, isText, parseJson } from '@shared/core/guards';
import { useEffect } from 'react';
import { allEditors, holdsDraft } from '@/lib/editors/editor-registry';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { accountStorage } from '@/stores/account-storage';
import { offerLostWords } from '@/stores/unsaved-words';

/** Another one for each page. */
const OWN_WORDS = `${TYPED_WORDS}${crypto.randomUUID()}`;
const INTERVAL_MS = 1000;

export const unsavedTexts = (): string[] =>
  allEditors()
    .filter(holdsDraft)
    .flatMap(({ recovery }) => recovery?.getDraft() || []);

/** For a window that closes, or whose session ends, with nothing left to save. */
export const forgetTypedWords = (): void => accountStorage.removeItem(OWN_WORDS);

function noteTypedWords(): void {
  const texts = unsavedTexts();
  if (texts.length > 0) accountStorage.setItem(OWN_WORDS, JSON.stringify(texts));
  else forgetTypedWords();
}

function offerWordsOfLostWindows(): void {
  for (const name of accountStorage.keys()) {
    if (!name.startsWith(TYPED_WORDS) || name === OWN_WORDS) continue;
    asArray(parseJson(accountStorage.getItem(name) ?? ''))
      .filter(isText)
      .forEach(offerLostWords);
    accountStorage.removeItem(name);
  }
}

/**
 * Keeps what is being typed for its author. A computer that shuts down ends the browser together
 * with the application, which then has no window left that could save.
 */
export function useTypedWords(isSignedIn: boolean): void {
  useEffect(() => {
    if (!isSignedIn) return;
    if (!getWindowMode().isDetached) offerWordsOfLostWindows();
    const timer = setInterval(noteTypedWords, INTERVAL_MS);
    return () => clearInterval(timer);
  }, [isSignedIn]);
}

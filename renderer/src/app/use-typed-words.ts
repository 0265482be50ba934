import { TYPED_WORDS } from '@shared/bridge/members/page-storage';
import { jsonRecord } from '@shared/core/json-column';
import { useEffect } from 'react';
import { allEditors, type Editor, holdsDraft } from '@/lib/editors/editor-registry';
import { unsavedTexts } from '@/lib/editors/typed-words';
import { getWindowMode } from '@/lib/tabs/window-mode';
import { accountStorage } from '@/stores/account-storage';
import { offerLostWords } from '@/stores/unsaved-words';

/** Of this page alone: each window has its own. */
const OWN_WORDS = `${TYPED_WORDS}${crypto.randomUUID()}`;
const INTERVAL_MS = 1000;

let unsaved: readonly Editor[] = [];

/** For a window that closes, or whose session ends, with nothing left to save. */
export const forgetTypedWords = (): void => accountStorage.removeItem(OWN_WORDS);

function noteTypedWords(): void {
  const before = unsaved;
  unsaved = allEditors().filter(holdsDraft);
  // What saves itself is saved by the second look. A long plan takes more than a frame to copy.
  const texts = unsavedTexts(unsaved.filter((editor) => before.includes(editor)));
  if (Object.keys(texts).length > 0) accountStorage.setItem(OWN_WORDS, JSON.stringify(texts));
  else forgetTypedWords();
}

/**
 * A window holds a lock of this name for as long as it lives, and every other one can see it. The
 * browser notes which function asks: here that would be all of the script, parsed once more.
 */
queueMicrotask(() => navigator.locks.request(OWN_WORDS, {}, () => new Promise(() => {})));

async function offerWordsOfLostWindows(): Promise<void> {
  const { held = [] } = await navigator.locks.query();
  const living = new Set(held.map(({ name }) => name));
  for (const name of accountStorage.keys()) {
    if (!name.startsWith(TYPED_WORDS) || living.has(name)) continue;
    for (const [words, whose] of Object.entries(jsonRecord(accountStorage.getItem(name))))
      offerLostWords(words, String(whose));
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
    if (!getWindowMode().isDetached) void offerWordsOfLostWindows();
    const timer = setInterval(noteTypedWords, INTERVAL_MS);
    return () => clearInterval(timer);
  }, [isSignedIn]);
}

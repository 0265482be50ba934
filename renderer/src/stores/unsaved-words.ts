import { UNSAVED_WORDS } from '@shared/bridge/members/page-storage';
import { LANGUAGES } from '@shared/text/language';
import type { TFunction } from 'i18next';
import { create } from 'zustand';
import { i18n } from '@/i18n';
import { onAccountReset } from './account-reset';
import { accountStorage } from './account-storage';

interface Offer {
  /** Why they could not be saved, by language; only whose they are when the session had ended. */
  readonly notice: string;
  readonly onPutAway?: (() => void) | undefined;
}

/** By the words, oldest first. */
export const useUnsavedWords = create<ReadonlyMap<string, Offer>>(() => new Map());

function show(words: string, offer: Offer | null): void {
  const offers = new Map(useUnsavedWords.getState());
  if (offer) offers.set(words, offer);
  else offers.delete(words);
  useUnsavedWords.setState(offers, true);
}

function offer(words: string, notice: string, onPutAway?: () => void): void {
  accountStorage.setItem(`${UNSAVED_WORDS}${words}`, notice);
  show(words, { notice, onPutAway });
}

/** For words whose window ended before it could save them. */
export const offerLostWords = (words: string, whose: string): void => offer(words, whose);

/**
 * Leaves words that can no longer be saved to whoever has written them, in every window and after
 * each start, until they are put away.
 */
export function offerWords(
  noticeIn: (t: TFunction) => string,
  words: string,
  onPutAway?: () => void,
): void {
  const notices = LANGUAGES.map((language) => [language, noticeIn(i18n.getFixedT(language))]);
  offer(words, JSON.stringify(Object.fromEntries(notices)), onPutAway);
}

export function putWordsAway(words: string): void {
  accountStorage.removeItem(`${UNSAVED_WORDS}${words}`);
  const offer = useUnsavedWords.getState().get(words);
  show(words, null);
  offer?.onPutAway?.();
}

// What an earlier session or another window has left.
window.addEventListener('storage', ({ key, newValue: notice }) => {
  if (!key?.startsWith(UNSAVED_WORDS)) return;
  show(key.slice(UNSAVED_WORDS.length), notice === null ? null : { notice });
});

onAccountReset(() => useUnsavedWords.setState(new Map(), true));

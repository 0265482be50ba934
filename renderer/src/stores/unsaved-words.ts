import { UNSAVED_WORDS } from '@shared/bridge/members/page-storage';
import { LANGUAGES } from '@shared/text/language';
import type { TFunction } from 'i18next';
import { create } from 'zustand';
import { i18n } from '@/i18n';
import { onAccountReset } from './account-reset';
import { accountStorage } from './account-storage';

interface Offer {
  /**
   * Why they could not be saved, by language; only whose they are when the session had ended. The same
   * words may have been lost of several records.
   */
  readonly notices: readonly string[];
  readonly onPutAway?: (() => void) | undefined;
}

/** By the words, oldest first. */
export const useUnsavedWords = create<ReadonlyMap<string, Offer>>(() => new Map());

const noticesOf = (words: string) => useUnsavedWords.getState().get(words)?.notices ?? [];

function show(words: string, offer: Offer): void {
  const offers = new Map(useUnsavedWords.getState());
  if (offer.notices.length > 0) offers.set(words, offer);
  else offers.delete(words);
  useUnsavedWords.setState(offers, true);
}

function keep(words: string, offer: Offer): void {
  const item = `${UNSAVED_WORDS}${words}`;
  if (offer.notices.length > 0) accountStorage.setItem(item, offer.notices.join('\n'));
  else accountStorage.removeItem(item);
  show(words, offer);
}

/** For words whose window ended before it could save them. */
export const offerLostWords = (words: string, whose: string): void =>
  keep(words, { notices: [...new Set([...noticesOf(words), whose])] });

/**
 * Leaves words that can no longer be saved to whoever has written them, in every window and after
 * each start, until they are put away.
 */
export function offerWords(
  noticeIn: (t: TFunction) => string,
  words: string,
  onPutAway?: () => void,
  whose?: string,
): void {
  const texts = LANGUAGES.map((language) => [language, noticeIn(i18n.getFixedT(language))]);
  const notice = JSON.stringify(Object.fromEntries(texts));
  // Until a window could say why, they were kept with nothing but whose they are.
  const others = noticesOf(words).filter((each) => each !== whose && each !== notice);
  keep(words, { notices: [...others, notice], onPutAway });
}

/** Where they were lost of other records as well, their other notices stay. */
export function putWordsAway(words: string, notice: string): void {
  const { onPutAway } = useUnsavedWords.getState().get(words) ?? {};
  keep(words, { notices: noticesOf(words).filter((each) => each !== notice), onPutAway });
  onPutAway?.();
}

/** For words that their author has sent or discarded after all. */
export const withdrawWords = (words: string): void => keep(words, { notices: [] });

// What an earlier session or another window has left.
window.addEventListener('storage', ({ key, newValue }) => {
  if (!key?.startsWith(UNSAVED_WORDS)) return;
  show(key.slice(UNSAVED_WORDS.length), { notices: newValue?.split('\n') ?? [] });
});

onAccountReset(() => useUnsavedWords.setState(new Map(), true));

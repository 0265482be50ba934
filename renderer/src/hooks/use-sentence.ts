import type { TFunction } from 'i18next';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';

/** What a sentence says, in whatever language is asked for. */
export type Sentence = (t: TFunction) => string;

/** A sentence that stays on screen, and follows the language there. Said without one, it goes. */
export function useSentence() {
  const { t } = useTranslation();
  const [sentence, setSentence] = useState<Sentence>();
  const say = useCallback((next?: Sentence) => setSentence(() => next), []);
  return [sentence?.(t), say] as const;
}

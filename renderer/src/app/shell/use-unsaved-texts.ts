import { UNSAVED_TEXTS } from '@shared/bridge/members/page-storage';
import { useEffect } from 'react';
import { i18n } from '@/i18n';
import { offerWords } from '@/lib/offer-words';
import { accountStorage } from '@/stores/account-storage';

/** Offers what the user was typing when the last session ended without them. */
export function useUnsavedTexts(): void {
  useEffect(() => {
    const texts = accountStorage.getItem(UNSAVED_TEXTS);
    if (!texts) return;
    offerWords(i18n.t('auth.unsavedTexts'), texts, () => accountStorage.removeItem(UNSAVED_TEXTS));
  }, []);
}

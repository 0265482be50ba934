/*
 * Reduces the interface language to the two content languages: a code such as "en-GB" gives 'en',
 * and whatever doesn't start with "en" gives 'de'.
 */
import { useTranslation } from 'react-i18next';
import type { KBLanguage } from '../lib/kb-rows';

export const useKbLanguage = (): KBLanguage =>
  useTranslation().i18n.language.startsWith('en') ? 'en' : 'de';

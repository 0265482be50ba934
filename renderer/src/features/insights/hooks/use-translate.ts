/*
 * Binds translation to the pack's prefix, so callers pass short keys.
 */
import { useTranslation } from 'react-i18next';
import { PACK_TEXTS, type Translate } from '../lib/translate';

export const useTranslate = (): Translate =>
  useTranslation('translation', { keyPrefix: PACK_TEXTS }).t;

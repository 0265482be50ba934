/*
 * Supplies the translated words for loads that are counted in plates or levels, not kilograms.
 */
import { useTranslation } from 'react-i18next';
import type { LoadLabels } from '../lib/session-detail-format';

export function useLoadLabels(): LoadLabels {
  const { t } = useTranslation();
  return {
    plate: t('clients.sessionDetail.load.plate'),
    level: t('clients.sessionDetail.load.level'),
  };
}

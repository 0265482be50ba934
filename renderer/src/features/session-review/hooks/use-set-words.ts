import { useTranslation } from 'react-i18next';
import { enumLabel } from '@/lib/enum-label';
import type { SetWords } from '../lib/session-detail-format';

export function useSetWords(): SetWords {
  const { t } = useTranslation();
  return {
    plate: t('clients.sessionDetail.load.plate'),
    level: t('clients.sessionDetail.load.level'),
    metric: (key) => enumLabel(t, 'metricField', key),
  };
}

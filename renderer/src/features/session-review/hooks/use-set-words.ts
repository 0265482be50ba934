/*
 * Collects what the set formatters need from React: the reader's units, the translated load words
 * and a lookup for the names of figures.
 */
import { useTranslation } from 'react-i18next';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { enumLabel } from '@/lib/enum-label';
import type { SetWords } from '../lib/session-detail-format';

export function useSetWords(): SetWords {
  const { t } = useTranslation();
  return {
    units: useUnitSystem(),
    plate: t('clients.sessionDetail.load.plate'),
    level: t('clients.sessionDetail.load.level'),
    metric: (key) => enumLabel(t, 'metricField', key),
  };
}

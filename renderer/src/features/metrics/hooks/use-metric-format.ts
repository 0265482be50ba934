import { metricUnitFor } from '@shared/metrics/catalogue';
import { bareMetricKey, canonicalMetricKey } from '@shared/metrics/keys';
import { useTranslation } from 'react-i18next';
import { useMetricDisplayNames } from '@/hooks/use-metric-display-names';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { formatHealthMetricValue } from '@/lib/format';
import { metricScaleWordFor } from '../lib/metric-scale';

/** Names and values of metrics, in the viewer's language and units. */
export function useMetricFormat() {
  const { language } = useTranslation().i18n;
  const system = useUnitSystem();
  const label = useMetricLabel();
  const { map: companyMetrics } = useMetricDisplayNames();

  /** Never a scale's word: for differences. */
  const amount = (key: string, value: number | null) =>
    formatHealthMetricValue(
      key,
      value,
      metricUnitFor(key) ?? companyMetrics.get(key)?.unit,
      system,
    );
  return {
    name: (key: string) => label({ key: canonicalMetricKey(key), fallback: bareMetricKey(key) }),
    amount,
    value: (key: string, value: number | null) =>
      (value === null ? null : metricScaleWordFor(key, language, value)) ?? amount(key, value),
  };
}

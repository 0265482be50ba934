import { metricUnitFor } from '@shared/metrics/catalogue';
import { bareMetricKey, canonicalMetricKey } from '@shared/metrics/keys';
import { useTranslation } from 'react-i18next';
import { useMetricDisplayNames } from '@/hooks/use-metric-display-names';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { formatHealthMetricValue, unitScale } from '@/lib/format';
import { metricScaleWordFor } from '../lib/metric-scale';

/** Names and values of metrics, in the viewer's language and units. */
export function useMetricFormat() {
  const { language } = useTranslation().i18n;
  const system = useUnitSystem();
  const label = useMetricLabel();
  const { map: companyMetrics } = useMetricDisplayNames();

  const unit = (key: string) => metricUnitFor(key) ?? companyMetrics.get(key)?.unit;
  /** Never a scale's word: for differences. */
  const amount = (key: string, value: number | null) =>
    formatHealthMetricValue(key, value, unit(key), system);
  return {
    name: (key: string) => label({ key: canonicalMetricKey(key), fallback: bareMetricKey(key) }),
    amount,
    /** In which its values are stored. */
    unit,
    /** What one of the viewer's units is in stored ones. */
    unitSize: (key: string) => unitScale(unit(key), system).toStored(1),
    value: (key: string, value: number | null) =>
      (value === null ? null : metricScaleWordFor(key, language, value)) ?? amount(key, value),
  };
}

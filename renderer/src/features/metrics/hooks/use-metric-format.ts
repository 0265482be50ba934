import { finiteOrNull } from '@shared/core/numbers';
import { metricUnitFor } from '@shared/metrics/catalogue';
import { canonicalMetricKey, isBooleanMetric } from '@shared/metrics/keys';
import { useTranslation } from 'react-i18next';
import { useMetricDisplayNames } from '@/hooks/use-metric-display-names';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { formatHealthMetricValue, NO_VALUE, type NumberValue, unitScale } from '@/lib/format';
import { metricScaleWordFor } from '../lib/metric-scale';

/** Names and values of metrics, in the viewer's language and units. */
export function useMetricFormat() {
  const { t, i18n } = useTranslation();
  const system = useUnitSystem();
  const label = useMetricLabel();
  const { map: companyMetrics, nameFor } = useMetricDisplayNames();

  const unit = (key: string) => metricUnitFor(key) ?? companyMetrics.get(key)?.unit;
  /** Never a scale's word: for differences. */
  const amount = (key: string, value: number | null, locale?: string) =>
    formatHealthMetricValue(key, value, unit(key), system, locale);
  const value = (key: string, stored: number | null) =>
    (stored === null ? null : metricScaleWordFor(key, i18n.language, stored)) ??
    amount(key, stored);
  return {
    name: (key: string) => label({ key: canonicalMetricKey(key), fallback: nameFor(key) }),
    amount,
    /** In which its values are stored. */
    unit,
    /** What one of the viewer's units is in stored ones. */
    unitSize: (key: string) => unitScale(unit(key), system).toStored(1),
    value,
    /** What somebody has entered: yes or no, or a value. */
    reading(key: string, stored: NumberValue, answer: boolean | null | undefined): string {
      if (!isBooleanMetric(key)) return value(key, finiteOrNull(stored));
      return typeof answer === 'boolean'
        ? t(`clients.progress.form.${answer ? 'yes' : 'no'}`)
        : NO_VALUE;
    },
  };
}

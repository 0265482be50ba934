/*
 * Turns an entry into text for display, choosing by the metric's key between a translated answer
 * and a formatted number. A missing entry reads as `NO_VALUE` when the metric is a yes-or-no one.
 */
import { isBooleanMetric } from '@shared/metrics/keys';
import { useTranslation } from 'react-i18next';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { formatMetricValue, NO_VALUE } from '@/lib/format';
import type { ProgressMetric } from '../lib/metric-settings';
import type { MetricEntry } from './use-client-progress-history';

/** Writes an entry's value: yes or no, or the number in the viewer's units. */
export function useReadingLabel() {
  const { t } = useTranslation();
  const system = useUnitSystem();
  return (metric: ProgressMetric, entry: MetricEntry | null | undefined): string => {
    if (!isBooleanMetric(metric.metric_key ?? '')) {
      return formatMetricValue(entry?.value_number, metric.unit, 1, NO_VALUE, system);
    }
    const answer = entry?.value_boolean ?? null;
    // Compared with null, since false is a real answer and has to read as "no".
    return answer === null ? NO_VALUE : t(`clients.progress.form.${answer ? 'yes' : 'no'}`);
  };
}

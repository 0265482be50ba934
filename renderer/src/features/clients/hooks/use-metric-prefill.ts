import { finiteOrNull } from '@shared/core/numbers';
import { useEffect, useEffectEvent, useState } from 'react';
import { useLatestEntries } from '@/features/metrics/hooks/use-client-progress-history';
import { useClientDay } from '@/hooks/use-client-day';
import { formatDate, type UnitSystem, unitScale } from '@/lib/format';
import {
  type Derived,
  type GoalValues,
  type LinkedMetric,
  prefillFromMetric,
} from '../lib/goal-form';
import { useAvailableMetricKeys } from './use-available-metric-keys';

interface MetricPrefillOptions {
  clientId: string;
  values: GoalValues;
  /** Of the values. */
  units: UnitSystem;
  isLocked: boolean;
  change: (filled: Derived) => void;
}

/** Fills a goal's fields from a metric, once it is told which one was linked. */
export function useMetricPrefill({
  clientId,
  values,
  units,
  isLocked,
  change,
}: MetricPrefillOptions) {
  const [linkedKey, linkMetric] = useState('');
  const [derived, setDerived] = useState<Derived>({});
  const { timezone } = useClientDay(clientId);
  const metrics = useAvailableMetricKeys();
  const metric = metrics.find(({ metric_key }) => metric_key === linkedKey);
  const latest = useLatestEntries(clientId, values.linked_metric_keys).byKey.get(linkedKey);
  const prefill = useEffectEvent((linked: LinkedMetric) => {
    const filled = prefillFromMetric(values, derived, linked, isLocked);
    setDerived({ ...derived, ...filled });
    change(filled);
  });
  useEffect(() => {
    if (!metric || latest === undefined) return;
    const { label: unit, toShown } = unitScale(metric.unit, units);
    const value = finiteOrNull(latest?.value_number);
    prefill({ ...metric, unit, latest: value === null ? null : toShown(value) });
  }, [metric, latest, units]);
  const [followedKey] = values.linked_metric_keys;
  return {
    linkMetric,
    /** In which the readings arrive that the goal begins to follow. */
    unit: metric?.unit,
    /** Readings under another unit would be wrong. */
    isUnitFixed: metrics.some(
      ({ metric_key, unit }) =>
        unit && metric_key === followedKey && unitScale(unit, units).label === values.unit,
    ),
    /** The day of the reading that a field was filled with. */
    dateOf: (name: 'start_value' | 'current_value') =>
      derived[name] && derived[name] === values[name]
        ? formatDate(latest?.measured_at, '', timezone)
        : undefined,
  };
}

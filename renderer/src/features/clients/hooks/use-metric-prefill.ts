import { finiteOrNull, roundTo } from '@shared/core/numbers';
import { localDay } from '@shared/days/client-day';
import { dailyAggFor, metricIsMeasured } from '@shared/metrics/catalogue';
import { canonicalMetricKey } from '@shared/metrics/keys';
import { isWholeDay } from '@shared/metrics/whole-days';
import { useEffect, useEffectEvent, useState } from 'react';
import { useLatestEntries } from '@/features/metrics/hooks/use-client-progress-history';
import { useMetricTile } from '@/features/metrics/hooks/use-metric-detail';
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

/** The newest reading, or the total of the last whole day: null without one, absent while loading. */
function useLatestValue(clientId: string, key: string) {
  const { timezone } = useClientDay(clientId);
  const addsUp = dailyAggFor(key) === 'sum';
  const entry = useLatestEntries(clientId, key && !addsUp ? [key] : []).byKey.get(key);
  // What devices send may have no entry here.
  const { data: page } = useMetricTile(clientId, key, addsUp || metricIsMeasured(key));
  const days = page?.keys.find(({ metricKey }) => metricKey === canonicalMetricKey(key))?.daily;
  const last = days?.findLast(({ day }) => isWholeDay(key, day, page?.today ?? ''));
  const entered = localDay(entry?.measured_at, timezone) ?? '';
  if (last && last.day > entered) return { value: last.value, day: last.day };
  return { value: addsUp ? null : entry && finiteOrNull(entry.value_number), day: entered };
}

/** Fills a goal's fields from the first of its metrics, once it is told that this was linked. */
export function useMetricPrefill({
  clientId,
  values,
  units,
  isLocked,
  change,
}: MetricPrefillOptions) {
  const [isLinked, setLinked] = useState(false);
  const [derived, setDerived] = useState<Derived>({});
  const metrics = useAvailableMetricKeys();
  const followed = metrics.find(({ metric_key }) => metric_key === values.linked_metric_keys[0]);
  const metric = isLinked ? followed : undefined;
  const { value, day } = useLatestValue(clientId, metric?.metric_key ?? '');
  const prefill = useEffectEvent((linked: LinkedMetric) => {
    const filled = prefillFromMetric(values, derived, linked, isLocked);
    setDerived({ ...derived, ...filled });
    change(filled);
  });
  useEffect(() => {
    if (!metric || value === undefined) return;
    const { label: unit, toShown } = unitScale(metric.unit, units);
    prefill({ ...metric, unit, latest: value === null ? null : roundTo(toShown(value), 2) });
  }, [metric, value, units]);
  return {
    onLinked: () => setLinked(true),
    /** In which the readings arrive that the goal begins to follow. */
    unit: metric?.unit,
    /** That of the readings which the goal follows: under another they would be wrong. */
    followedUnit: followed?.unit ? unitScale(followed.unit, units).label : undefined,
    /** The day of the reading that a field was filled with. */
    dateOf: (name: 'start_value' | 'current_value') =>
      Number(derived[name]) && derived[name] === values[name] ? formatDate(day, '') : undefined,
  };
}

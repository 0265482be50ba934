import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { showErrorToast } from '@/lib/feedback';
import { type UnitSystem, unitScale } from '@/lib/format';
import {
  type Derived,
  type GoalValues,
  type LinkedMetric,
  prefillFromMetric,
} from '../lib/goal-form';
import { readLatestMetricValue, useAvailableMetricKeys } from './use-goal-metrics';

interface MetricPrefillOptions {
  clientId: string;
  values: GoalValues;
  /** Of the values. */
  units: UnitSystem;
  isLocked: boolean;
  change: (filled: Derived) => void;
}

/** Fills a goal's fields from a metric. Returns the function that is told which one was linked. */
export function useMetricPrefill({
  clientId,
  values,
  units,
  isLocked,
  change,
}: MetricPrefillOptions) {
  const [linkedKey, setLinkedKey] = useState<string>();
  const metric = useAvailableMetricKeys().find(({ metric_key }) => metric_key === linkedKey);
  const derived = useRef<Derived>({});
  const prefill = useEffectEvent((linked: LinkedMetric) => {
    const filled = prefillFromMetric(values, derived.current, linked, isLocked);
    derived.current = { ...derived.current, ...filled };
    change(filled);
  });
  useEffect(() => {
    if (!metric?.metric_key) return;
    let isCurrent = true;
    const { label: unit, toShown } = unitScale(metric.unit, units);
    readLatestMetricValue(clientId, metric.metric_key).then(
      (latest) =>
        isCurrent && prefill({ ...metric, unit, latest: latest === null ? null : toShown(latest) }),
      showErrorToast,
    );
    return () => {
      isCurrent = false;
    };
  }, [clientId, metric, units]);
  return setLinkedKey;
}

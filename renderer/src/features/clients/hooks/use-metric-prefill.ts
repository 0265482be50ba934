import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { showErrorToast } from '@/lib/feedback';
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
  isLocked: boolean;
  change: (filled: Derived) => void;
}

/** Fills a goal's fields from a metric. Returns the function that is told which one was linked. */
export function useMetricPrefill({ clientId, values, isLocked, change }: MetricPrefillOptions) {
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
    readLatestMetricValue(clientId, metric.metric_key).then(
      (latest) => isCurrent && prefill({ ...metric, latest }),
      showErrorToast,
    );
    return () => {
      isCurrent = false;
    };
  }, [clientId, metric]);
  return setLinkedKey;
}

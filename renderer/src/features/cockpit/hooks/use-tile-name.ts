/*
 * Labels a tile by its metric key, handing over the metric's display name as the fallback.
 */
import { useMetricDisplayNames } from '@/hooks/use-metric-display-names';
import { useMetricLabel } from '@/hooks/use-metric-label';

export function useTileName(): (metricKey: string) => string {
  const label = useMetricLabel();
  const { nameFor } = useMetricDisplayNames();
  return (key) => label({ key, fallback: nameFor(key) });
}

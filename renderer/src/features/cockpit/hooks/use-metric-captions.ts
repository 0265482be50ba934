/*
 * Turns a metric key into its display name and a formatter for its values. The unit is fixed when
 * a key is looked up: the entry's own unit wins, then the caller's fallback, then the catalogue's.
 * The returned function keeps its identity until the names, the unit system or the language
 * change, so it can serve as a hook dependency.
 */
import { metricUnitFor } from '@shared/metrics/catalogue';
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { useMetricDisplayNames } from '@/hooks/use-metric-display-names';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { formatMetricValue, NO_VALUE } from '@/lib/format';

export type MetricCaptions = ReturnType<typeof useMetricCaptions>;

/** Gives a metric's name, and writes its values in the viewer's units and language. */
export function useMetricCaptions() {
  const { nameFor, entryFor } = useMetricDisplayNames();
  const system = useUnitSystem();
  const { language } = useTranslation().i18n;
  return useCallback(
    (key: string, fallbackUnit?: string | null) => {
      // An empty unit also falls through to the next source, as `||` skips it.
      const unit = entryFor(key)?.unit || fallbackUnit || metricUnitFor(key);
      return {
        name: nameFor(key),
        format: (value: number | null, digits = 1, empty: string | null = null) =>
          formatMetricValue(value, unit, digits, empty ?? NO_VALUE, system, language),
      };
    },
    [nameFor, entryFor, system, language],
  );
}

/*
 * Builds a client's longevity summaries from two sources, the health panel and the typed metric
 * entries. The typed rows are grouped by metric and folded into daily values, which gives them the
 * shape of the panel's series. Both lists are then joined, typed ones first, and summarised as of
 * the client's today.
 */
import { groupBy } from '@shared/core/group-by';
import { addDays } from '@shared/days/civil-day';
import { HUMAN_SOURCE_TYPES } from '@shared/metrics/active-sources';
import { aggregateDailyHealth } from '@shared/metrics/daily-fold';
import { allKeysFor, canonicalMetricKey } from '@shared/metrics/keys';
import { useHealthPanel } from '@/features/metrics/hooks/use-health-panel';
import { useClientDay } from '@/hooks/use-client-day';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereDays, whereEquals, whereIn } from '@/lib/query/filters';
import { computeLongevityMetrics, LONGEVITY_DAYS, LONGEVITY_KEYS } from '../lib/longevity';

/** What the client's devices delivered, and what was typed, such as a VO₂ max from a laboratory. */
export function useLongevity(clientId: string) {
  const { today, timezone } = useClientDay(clientId);
  const health = useHealthPanel(clientId);
  // Asks for the rows under all keys that belong to a metric, and fetches every page, since more
  // than 500 entries may fall into the period.
  const typed = useEntityPageAdvanced(
    'metricEntries',
    {
      limit: 500,
      filters: [
        whereEquals('user_id', clientId),
        whereIn('metric_key', LONGEVITY_KEYS.flatMap(allKeysFor)),
        whereIn('source_type', HUMAN_SOURCE_TYPES),
        ...whereDays('measured_at', addDays(today, -LONGEVITY_DAYS), addDays(today, 1)),
      ],
    },
    { allPages: true },
  );
  // Rows stored under different keys of the same metric meet under its canonical key and become
  // one series.
  const byKey = groupBy(typed.data?.items ?? [], ({ metric_key }) =>
    canonicalMetricKey(metric_key ?? ''),
  );
  const typedSeries = [...byKey].map(([metricKey, entries]) => {
    const samples = entries.map((entry) => ({
      timestamp: entry.measured_at ?? '',
      createdAt: entry.created_at,
      value: entry.value_number ?? null,
      sourceId: entry.source_id ?? null,
      sourceType: entry.source_type ?? null,
    }));
    // The client's time zone decides to which day a sample belongs.
    return { metricKey, daily: aggregateDailyHealth(samples, metricKey, timezone) };
  });
  // The later series wins a day, which a device measured whole.
  const series = [...typedSeries, ...(health.data?.series ?? [])];
  // A source that is still loading adds no series, so the summaries start with the other one and
  // fill up later.
  return { health, summaries: computeLongevityMetrics(series, today) };
}

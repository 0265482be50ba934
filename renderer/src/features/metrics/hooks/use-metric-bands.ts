/*
 * Fetches band states for a list of metric keys and lets callers find them under the keys they
 * passed in. The request and its cache key use the normalised, sorted form; `bySpelling` then
 * translates the reply back to the caller's own spellings.
 */
import type { MetricBandState } from '@shared/activity/metric-bands';
import { normaliseMetricBandKeys } from '@shared/metrics/band-keys';
import { canonicalMetricKey } from '@shared/metrics/keys';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { currentViewer, METRIC_STALE_MS } from '../lib/metric-request';

function bySpelling(states: readonly MetricBandState[], asked: readonly string[]) {
  return new Map(
    states.flatMap((state) => {
      // Several asked keys can mean one metric: 'steps' and ' steps ' share a canonical form, and
      // both, blanks included, lead to its state.
      const spellings = asked.filter((key) => canonicalMetricKey(key.trim()) === state.metricKey);
      // Repeats among these keys do no harm, as they set the same state again.
      return [state.metricKey, state.requestedKey, ...spellings].map(
        (key) => [key, state] as const,
      );
    }),
  );
}

/** The band states of many keys in one request, shared by callers in any order or spelling. */
export function useMetricBands(
  clientUserId: Id,
  metricKeys: readonly string[],
  enabled = true,
  days?: number,
) {
  // Without the sort, the same keys in another order would be cached and requested separately.
  const canonical = normaliseMetricBandKeys(metricKeys)
    .map(({ metricKey }) => metricKey)
    .sort();
  const { data, isLoading, isFetching, error, refetch } = useIpcQuery(
    queryKeys.clientActivity.metricBands(clientUserId, canonical, days),
    () =>
      ipc.clientActivity.metricBands({
        clientUserId: clientUserId ?? '',
        metricKeys: canonical,
        days,
        ...currentViewer(),
      }),
    {
      enabled: enabled && Boolean(clientUserId) && canonical.length > 0,
      staleTime: METRIC_STALE_MS,
      // Bands only annotate values, and offline a toast would greet every visit.
      meta: { background: true },
    },
  );
  // Built from this caller's `metricKeys`, not from `canonical`, because a cached reply may have
  // been requested with other spellings. The map is empty until data arrive.
  const byKey: ReadonlyMap<string, MetricBandState> = bySpelling(data?.keys ?? [], metricKeys);
  return { byKey, data, isLoading, isFetching, error, refetch };
}

/*
 * Reads a client's goals, the metrics that a goal can follow, and the value of one metric. The
 * goals are cached under a key per client and aren't read while the client id is empty. The metric
 * value is a plain promise outside that cache, so each call asks the bridge again.
 */
import { finiteOrNull } from '@shared/core/numbers';
import { readCompleteRows } from '@/hooks/use-complete-plan-rows';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { ipc, unwrap } from '@/lib/ipc';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { useQuery } from '@/lib/query/view-query';

/** Newest first. */
export const useClientGoals = (clientId: string) =>
  useQuery({
    queryKey: queryKeys.clients.goals(clientId),
    queryFn: async () =>
      (
        await readCompleteRows('clientGoals', {
          filters: [whereEquals('user_id', clientId)],
          orderBy: 'created_at',
          orderDir: 'DESC',
        })
      ).items,
    enabled: Boolean(clientId),
  });

/** The company's metrics that a goal can follow. */
export const useAvailableMetricKeys = () =>
  useEntityPageAdvanced(
    'progressMetrics',
    { orderBy: 'display_order', orderDir: 'ASC', limit: 200 },
    { allPages: true },
  ).data?.items ?? [];

export async function readLatestMetricValue(
  clientId: string,
  metricKey: string,
): Promise<number | null> {
  const query = { clientUserId: clientId, metricKeys: [metricKey], limit: 1 };
  const { items } = unwrap(await ipc.clientActivity.metricEntries(query));
  // Without an entry the optional chain yields undefined, which ends up as null for the caller
  // instead of an exception.
  return finiteOrNull(items[0]?.value_number);
}

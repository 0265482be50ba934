/*
 * Supplies the metrics to choose from, in display order and empty until they are read, and the
 * value of a chosen one.
 */
import { finiteOrNull } from '@shared/core/numbers';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { ipc, unwrap } from '@/lib/ipc';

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
  // Asks for a single entry and takes it as the latest; which one comes is up to the bridge.
  const query = { clientUserId: clientId, metricKeys: [metricKey], limit: 1 };
  const { items } = unwrap(await ipc.clientActivity.metricEntries(query));
  return finiteOrNull(items[0]?.value_number);
}

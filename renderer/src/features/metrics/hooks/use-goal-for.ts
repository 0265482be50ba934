import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereEquals } from '@/lib/query/filters';
import { goalValueFor } from '../lib/metric-detail-model';

/** The target of the client's active goal on a metric, if there is one. */
export function useGoalFor(clientId: string, metricKey: string | null): number | null {
  const { data } = useEntityPageAdvanced(
    'clientGoals',
    { filters: [whereEquals('user_id', clientId), whereEquals('status', 'active')], limit: 200 },
    { enabled: metricKey !== null },
  );
  return metricKey === null ? null : goalValueFor(data?.items ?? [], metricKey);
}

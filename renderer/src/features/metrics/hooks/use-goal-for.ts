import { useClientGoals } from '@/hooks/use-client-goals';
import { goalValueFor } from '../lib/metric-detail-model';

/** The target of the client's active goal on a metric, if there is one. */
export function useGoalFor(clientId: string, metricKey: string | null): number | null {
  const { data = [] } = useClientGoals(metricKey === null ? '' : clientId);
  const active = data.filter(({ status }) => status === 'active');
  return metricKey === null ? null : goalValueFor(active, metricKey);
}

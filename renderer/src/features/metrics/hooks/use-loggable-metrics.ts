import { useTablePermission } from '@/hooks/use-table-permission';
import { useClientProgressLogPermissions } from './use-client-progress-history';
import type { ClientMetric } from './use-progress-metadata';

/** The metrics for which this viewer may type a value in the client's name. */
export function useLoggableMetrics(clientId: string, metrics: readonly ClientMetric[]) {
  const { canCreate } = useTablePermission('metric_entries');
  const keys = canCreate ? metrics.flatMap(({ key }) => key || []) : [];
  const { allowedKeys, error, retry } = useClientProgressLogPermissions(clientId, keys);
  return { canCreate, loggable: metrics.filter(({ key }) => allowedKeys.has(key)), error, retry };
}

import { useClientProgressLogPermissions } from './use-client-progress-history';
import type { ClientMetric } from './use-progress-metadata';

/** The metrics for which a trainer may type a value in the client's name. */
export function useLoggableMetrics(clientId: string, metrics: readonly ClientMetric[]) {
  const keys = metrics.flatMap(({ key }) => key || []);
  const { allowedKeys, error, retry } = useClientProgressLogPermissions(clientId, keys);
  return { loggable: metrics.filter(({ key }) => allowedKeys.has(key)), error, retry };
}

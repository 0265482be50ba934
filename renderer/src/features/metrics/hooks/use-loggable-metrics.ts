import { metricIsSensorFed } from '@shared/metrics/catalogue';
import { useClientProgressLogPermissions } from './use-client-progress-history';
import type { ClientMetric } from './use-progress-metadata';

/** The metrics for which a trainer may type a value in the client's name. */
export function useLoggableMetrics(clientId: string, metrics: readonly ClientMetric[]) {
  const keys = metrics.flatMap(({ key }) => key || []);
  const { allowedKeys, deviceKeys, ...reads } = useClientProgressLogPermissions(clientId, keys);
  return {
    ...reads,
    loggable: metrics.filter(({ key }) => allowedKeys.has(key)),
    /** Closed to people, since this client's devices send them. */
    fromDevices: metrics.filter(({ key }) => metricIsSensorFed(key) || deviceKeys.has(key)),
  };
}

import type { MetricViewer } from '@shared/activity/metric-detail';
import { useAuthStore } from '@/stores/auth-store';

/** Long, since a query may reach the server; any change to a measurement refreshes it anyway. */
export const METRIC_STALE_MS = 5 * 60_000;

/** The main process refuses a request whose viewer is no longer the signed-in one. */
export function currentViewer(): MetricViewer {
  const { userId, companyId, role } = useAuthStore.getState();
  return { viewerUserId: userId, companyId, viewerRole: role };
}

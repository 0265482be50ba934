import type { StaffActivityFilters } from '@shared/analytics/staff-reports';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { ANALYTICS_FRESH_MS } from './analytics-query';

const keys = queryKeys.analytics;
/** The pages show a failure in place, and are filled as soon as the server is back. */
const meta = { background: true };

export const useStaffActivity = (filters: StaffActivityFilters | null | undefined) =>
  useIpcQuery(
    keys.staffActivity(filters ?? {}),
    () => ipc.analytics.queryStaffActivity(filters ?? { from: '', to: '' }),
    { enabled: Boolean(filters), staleTime: 60_000, meta },
  );

export const useStaffComparison = (days: number, { enabled = true } = {}) =>
  useIpcQuery(keys.staffComparison(days), () => ipc.analytics.compareStaffTrainers(days), {
    enabled,
    staleTime: ANALYTICS_FRESH_MS,
    meta,
  });

export const useStaffManagers = (days: number, { enabled = true } = {}) =>
  useIpcQuery(keys.staffManagers(days), () => ipc.analytics.listStaffManagers(days), {
    enabled,
    staleTime: ANALYTICS_FRESH_MS,
    meta,
  });

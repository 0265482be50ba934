import type { StaffActivityFilters } from '@shared/analytics/staff-reports';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { ANALYTICS_FRESH_MS } from './analytics-query';

const keys = queryKeys.analytics;
/** The pages show a failure in place, and are filled as soon as the server is back. */
const meta = { background: true };

/** Until the moment of each query, so that a report which stays open all day goes on counting. */
export const useStaffActivity = (filters: Omit<StaffActivityFilters, 'to'>) =>
  useIpcQuery(
    keys.staffActivity(filters),
    () => ipc.analytics.queryStaffActivity({ ...filters, to: new Date().toISOString() }),
    { staleTime: 60_000, meta },
  );

export const useStaffComparison = (days: number) =>
  useIpcQuery(keys.staffComparison(days), () => ipc.analytics.compareStaffTrainers(days), {
    staleTime: ANALYTICS_FRESH_MS,
    meta,
  });

export const useStaffManagers = (days: number) =>
  useIpcQuery(keys.staffManagers(days), () => ipc.analytics.listStaffManagers(days), {
    staleTime: ANALYTICS_FRESH_MS,
    meta,
  });

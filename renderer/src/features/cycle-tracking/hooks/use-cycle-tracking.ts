/*
 * Gathers what the cycle panel shows for one client: settings, periods and logs, with the current
 * day of the cycle worked out from the first two.
 */
import { useClientDay } from '@/hooks/use-client-day';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { usePagedEntity } from '@/hooks/use-paged-entity';
import { whereEquals } from '@/lib/query/filters';
import { combineReads } from '@/lib/query/read-state';
import { getPhaseForDate } from '../lib/cycle-phase';
import { toLogItem, toPeriodItem } from '../lib/cycle-records';

/**
 * Logs are paged, whereas the periods are read in full because the current one is chosen from
 * among them.
 */
const LOGS_PER_PAGE = 14;

/** Periods and logs, the newest first. Without the client's consent the mirror returns none. */
export function useCycleTracking(clientId: string) {
  const { today } = useClientDay(clientId);
  const filters = [whereEquals('user_id', clientId)];
  // One row is enough: only the first is used, and its lengths stand in where a period has none.
  const settings = useEntityPageAdvanced('cycleSettings', { filters, offset: 0, limit: 1 });
  const periodRows = useCompletePlanRows('cyclePeriods', {
    filters,
    orderBy: 'start_date',
    orderDir: 'DESC',
  });
  const logRows = usePagedEntity(
    'cycleLogs',
    { filters, orderBy: 'log_date', orderDir: 'DESC' },
    { pageSize: LOGS_PER_PAGE },
  );
  // Empty until the rows arrive, which makes `current` null as well.
  const periods = periodRows.data?.items.map(toPeriodItem) ?? [];
  return {
    ...combineReads(settings, periodRows, logRows),
    current: getPhaseForDate(today, periods, settings.data?.items[0]),
    periods,
    logs: logRows.data?.items.map(toLogItem) ?? [],
    logPaging: logRows.paging,
  };
}

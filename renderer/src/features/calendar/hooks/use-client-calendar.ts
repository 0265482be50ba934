import { utcMidnight } from '@shared/days/civil-day';
import { useEffect, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useMetricFormat } from '@/features/cockpit/hooks/use-metric-format';
import { useClientDay, useLocalToday } from '@/hooks/use-client-day';
import { useEntityUpdate } from '@/hooks/use-entity';
import { ipcQueryFn } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { combineReads } from '@/lib/query/read-state';
import { useQuery, useQueryClient } from '@/lib/query/view-query';
import { gridRange, stepDay, type ViewMode } from '../lib/calendar-grid';
import { type DayRange, readCalendarPlans } from '../lib/calendar-reads';
import { composeCalendar } from '../lib/compose-calendar';

const keys = queryKeys.calendar;

const factsQuery = (clientUserId: string, { from, to }: DayRange) => ({
  queryKey: keys.facts(clientUserId, from, to),
  queryFn: ipcQueryFn(() => ipc.clientActivity.calendarFacts({ clientUserId, from, to })),
});

/** Loads the previous and next grid once the shown one is ready, so a step waits for no query. */
export function usePrefetchAdjacentGrids(
  clientId: string,
  mode: ViewMode,
  shown: string,
  isReady: boolean,
): void {
  const queryClient = useQueryClient();
  useEffect(() => {
    if (!isReady) return;
    const idle = requestIdleCallback(() => {
      for (const step of [-1, 1] as const) {
        const range = gridRange(mode, stepDay(mode, shown, step));
        void queryClient.prefetchQuery(factsQuery(clientId, range));
      }
    });
    return () => cancelIdleCallback(idle);
  }, [queryClient, clientId, mode, shown, isReady]);
}

/** `days` is absent until every source is read: with one missing, logged days would look missed. */
export function useClientCalendar(
  clientId: string,
  contractId: string | null,
  { from, to }: DayRange,
) {
  const { t, i18n } = useTranslation();
  const locale = i18n.language;
  const today = useLocalToday();
  const timeZone = useClientDay(clientId).timezone;
  const metricOf = useMetricFormat();
  const plans = useQuery({
    queryKey: keys.plans(clientId, contractId),
    queryFn: () => readCalendarPlans(clientId, contractId),
  });
  const facts = useQuery(factsQuery(clientId, { from, to }));
  const read = combineReads(plans, facts);

  const days = useMemo(() => {
    if (read.error || !plans.data || !facts.data) return undefined;
    const viewer = { today, timeZone, t, locale, metricOf };
    return composeCalendar({ ...plans.data, ...facts.data, ...viewer, clientId, from, to });
  }, [
    read.error,
    plans.data,
    facts.data,
    clientId,
    from,
    to,
    today,
    timeZone,
    t,
    locale,
    metricOf,
  ]);

  const { mutate } = useEntityUpdate('workoutSessions');
  /** UTC midnight: the local one would be the day before for a viewer east of UTC. */
  const reschedule = (id: string, day: string) =>
    mutate({ id, updates: { scheduled_date: utcMidnight(day).toISOString() } });
  return { ...read, days, today, reschedule };
}

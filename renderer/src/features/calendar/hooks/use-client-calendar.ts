import type { CalendarFacts } from '@shared/activity/calendar-facts';
import { utcMidnight } from '@shared/days/civil-day';
import { useCallback, useEffect, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useMetricCaptions } from '@/features/cockpit/hooks/use-metric-captions';
import { useCalendarOf } from '@/hooks/use-calendar-of';
import { useClockZone, useMachineTimezone } from '@/hooks/use-client-day';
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

/** On a new day, what was read before would call everything missed that the client has done since. */
const factsQuery = (clientUserId: string, today: string, { from, to }: DayRange) => ({
  queryKey: [...keys.facts(clientUserId, from, to), today],
  queryFn: ipcQueryFn(() => ipc.clientActivity.calendarFacts({ clientUserId, from, to })),
});

/** Prepares the previous and next grid once the shown one is ready, so a step only has to draw. */
export function usePrepareAdjacentGrids(
  mode: ViewMode,
  shown: string,
  prepare: ((range: DayRange) => void) | undefined,
): void {
  useEffect(() => {
    if (!prepare) return;
    const idle = requestIdleCallback(
      () => {
        for (const step of [-1, 1] as const) prepare(gridRange(mode, stepDay(mode, shown, step)));
      },
      { timeout: 500 },
    );
    return () => cancelIdleCallback(idle);
  }, [prepare, mode, shown]);
}

/**
 * `today` is the client's, who may still do what is planned for it.
 *
 * `days` is absent until every source is read: with one missing, logged days would look missed.
 */
export function useClientCalendar(clientId: string, { from, to }: DayRange) {
  const { t, i18n } = useTranslation();
  const locale = i18n.language;
  const { calendar, ...contracts } = useCalendarOf(clientId);
  const viewerZone = useMachineTimezone();
  const clockZone = useClockZone(clientId);
  const metricOf = useMetricCaptions();
  const plans = useQuery({
    queryKey: keys.plans(clientId),
    queryFn: () => readCalendarPlans(clientId),
  });
  const facts = useQuery(factsQuery(clientId, calendar.today, { from, to }));
  const read = combineReads(contracts, plans, facts);

  const compose = useMemo(() => {
    if (!plans.data) return undefined;
    const client = { ...calendar, clientId, clockZone, viewerZone };
    const shared = { ...plans.data, ...client, t, locale, metricOf };
    // Each range has facts of its own, so they identify it.
    const composed = new WeakMap<CalendarFacts, ReturnType<typeof composeCalendar>>();
    return (rows: CalendarFacts, range: DayRange) => {
      const days = composed.get(rows) ?? composeCalendar({ ...shared, ...rows, ...range });
      composed.set(rows, days);
      return days;
    };
  }, [plans.data, clientId, calendar, clockZone, viewerZone, t, locale, metricOf]);
  const days = read.error ? undefined : facts.data && compose?.(facts.data, { from, to });

  const queryClient = useQueryClient();
  const prepare = useCallback(
    async (range: DayRange) => {
      const query = factsQuery(clientId, calendar.today, range);
      await queryClient.prefetchQuery(query);
      const rows = queryClient.getQueryData<CalendarFacts>(query.queryKey);
      if (rows) compose?.(rows, range);
    },
    [queryClient, clientId, calendar.today, compose],
  );

  const { mutate } = useEntityUpdate('workoutSessions');
  /** UTC midnight: the local one would be the day before for a viewer east of UTC. */
  const reschedule = (id: string, day: string) =>
    mutate({ id, updates: { scheduled_date: utcMidnight(day).toISOString() } });
  return { ...read, days, today: calendar.today, reschedule, prepare };
}

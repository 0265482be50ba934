import { textOrNull } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { utcMidnight } from '@shared/days/civil-day';
import { useEffect, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useMetricFormat } from '@/features/cockpit/hooks/use-metric-format';
import { useClientDay, useLocalToday } from '@/hooks/use-client-day';
import { useEntityPageAdvanced, useEntityUpdate } from '@/hooks/use-entity';
import { whereIn } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { combineReads } from '@/lib/query/read-state';
import { useQuery, useQueryClient } from '@/lib/query/view-query';
import { gridRange, stepDay, type ViewMode } from '../lib/calendar-grid';
import {
  type DayRange,
  readCalendarFacts,
  readCalendarPlans,
  readClientCalendarMetrics,
} from '../lib/calendar-reads';
import { composeCalendar } from '../lib/compose-calendar';

const keys = queryKeys.calendar;

const factsQuery = (clientId: string, range: DayRange) => ({
  queryKey: keys.source('facts', clientId, range.from, range.to),
  queryFn: () => readCalendarFacts(clientId, range),
});

const metricsQuery = (clientId: string, range: DayRange) => ({
  queryKey: keys.metricEntries(clientId, range.from, range.to),
  queryFn: () => readClientCalendarMetrics(clientId, range),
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
        void queryClient.prefetchQuery(metricsQuery(clientId, range));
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
    queryKey: keys.source('plans', clientId, contractId),
    queryFn: () => readCalendarPlans(clientId, contractId),
  });
  // Read again when shown: a prefetch can miss a change that arrived while it ran.
  const facts = useQuery({ ...factsQuery(clientId, { from, to }), staleTime: 0 });
  const metrics = useQuery({ ...metricsQuery(clientId, { from, to }), staleTime: 0 });
  const unnamed = (facts.data?.sessionExercises ?? []).flatMap((row) =>
    textOrNull(jsonRecord(row.exercise_snapshot).name) ? [] : (row.exercise_id ?? []),
  );
  const { data: catalogue } = useEntityPageAdvanced(
    'exercises',
    { filters: [whereIn('id', [...new Set(unnamed)].sort())] },
    { enabled: unnamed.length > 0, allPages: true },
  );
  const read = combineReads(plans, facts, metrics);

  const days = useMemo(() => {
    if (read.error || !plans.data || !facts.data || !metrics.data) return undefined;
    const exerciseNameOf = (id: string) =>
      catalogue?.items.find((row) => row.id === id)?.name ?? undefined;
    const rows = { ...plans.data, ...facts.data, metrics: metrics.data };
    return composeCalendar({
      ...rows,
      clientId,
      from,
      to,
      today,
      timeZone,
      t,
      locale,
      metricOf,
      exerciseNameOf,
    });
  }, [
    read.error,
    plans.data,
    facts.data,
    metrics.data,
    catalogue,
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

import { utcMidnight } from '@shared/days/civil-day';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useMetricFormat } from '@/features/cockpit/hooks/use-metric-format';
import { useClientDay, useLocalToday } from '@/hooks/use-client-day';
import { useEntityUpdate } from '@/hooks/use-entity';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { combineReads } from '@/lib/query/read-state';
import { useQuery } from '@/lib/query/view-query';
import { type DayRange, readCalendarPlans, readClientCalendarMetrics } from '../lib/calendar-reads';
import { composeCalendar } from '../lib/compose-calendar';

const keys = queryKeys.calendar;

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
  const facts = useIpcQuery(keys.source('facts', clientId, from, to), () =>
    ipc.clientActivity.calendarFacts({ clientUserId: clientId, from, to }),
  );
  const metrics = useQuery({
    queryKey: keys.metricEntries(clientId, from, to),
    queryFn: () => readClientCalendarMetrics(clientId, { from, to }),
  });
  const read = combineReads(plans, facts, metrics);

  const days = useMemo(() => {
    if (read.error || !plans.data || !facts.data || !metrics.data) return undefined;
    const rows = { ...plans.data, ...facts.data, metrics: metrics.data };
    return composeCalendar({ ...rows, clientId, from, to, today, timeZone, t, locale, metricOf });
  }, [
    read.error,
    plans.data,
    facts.data,
    metrics.data,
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

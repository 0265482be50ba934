import { addDays } from '@shared/days/civil-day';
import { useClientDay } from '@/hooks/use-client-day';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { whereDays, whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { combineReads } from '@/lib/query/read-state';
import { foldWeekRecap, getWeekDayKeys } from '../lib/week-recap';

/** The client's current week, day by day. Its workouts are those that the calendar shows. */
export function useWeekRecap(clientId: string) {
  const { today, timezone } = useClientDay(clientId);
  const days = getWeekDayKeys(today);
  const [from = today, to = today] = [days[0], days.at(-1)];
  const facts = useIpcQuery(queryKeys.calendar.facts(clientId, from, to), () =>
    ipc.clientActivity.calendarFacts({ clientUserId: clientId, from, to }),
  );
  const entries = useEntityPageAdvanced(
    'metricEntries',
    {
      offset: 0,
      limit: 500,
      // A day more at both ends covers every zone; the fold drops what is outside.
      filters: [
        whereEquals('user_id', clientId),
        ...whereDays('measured_at', addDays(from, -1), addDays(to, 1)),
      ],
    },
    { allPages: true },
  );
  const cells = foldWeekRecap(
    days,
    facts.data?.sessions ?? [],
    entries.data?.items ?? [],
    timezone,
  );
  return { ...combineReads(facts, entries), cells, today };
}

import { addDays } from '@shared/days/civil-day';
import { recordedSessions } from '@shared/training/recorded-workouts';
import { useClientDay } from '@/hooks/use-client-day';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereDays, whereEquals } from '@/lib/query/filters';
import { combineReads } from '@/lib/query/read-state';
import { foldWeekRecap, getWeekDayKeys } from '../lib/week-recap';

const ALL_PAGES = { allPages: true };

/** The client's current week, day by day. */
export function useWeekRecap(clientId: string) {
  const { today, timezone } = useClientDay(clientId);
  const days = getWeekDayKeys(today);
  // A day more at both ends covers every zone; the fold drops what is outside.
  const [from, to] = [addDays(days[0] ?? today, -1), addDays(days.at(-1) ?? today, 1)];
  const by = (field: string) => ({
    offset: 0,
    limit: 500,
    filters: [whereEquals('user_id', clientId), ...whereDays(field, from, to)],
  });
  // Any of the three columns can decide a session's day.
  const sessions = [
    useEntityPageAdvanced('workoutSessions', by('scheduled_date'), ALL_PAGES),
    useEntityPageAdvanced('workoutSessions', by('started_at'), ALL_PAGES),
    useEntityPageAdvanced('workoutSessions', by('created_at'), ALL_PAGES),
  ];
  const recordings = useEntityPageAdvanced('externalWorkouts', by('started_at'), ALL_PAGES);
  const entries = useEntityPageAdvanced('metricEntries', by('measured_at'), ALL_PAGES);
  const sessionRows = [
    ...recordedSessions(recordings.data?.items ?? []),
    ...sessions.flatMap(({ data }) => data?.items ?? []),
  ];
  const cells = foldWeekRecap(days, sessionRows, entries.data?.items ?? [], timezone);
  return { ...combineReads(...sessions, recordings, entries), cells, today };
}

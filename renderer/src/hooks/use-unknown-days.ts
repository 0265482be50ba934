import { knownUntil, unknownDays } from '@shared/days/unknown-days';
import { todayLocalKey } from '@shared/text/format-date';
import { useMemo, useSyncExternalStore } from 'react';
import { everyFullMinute } from '@/lib/day-change';
import { useSyncStore } from '@/stores/sync-store';
import { clientDay, useClientDay, useLocalToday } from './use-client-day';

type ClientId = string | null | undefined;

/** The past days of a client of which this machine may lack records. */
export function useUnknownDays(clientId: ClientId): readonly string[] {
  const fetchedAt = useSyncStore((sync) => sync.recordsFetchedAt);
  const { today, timezone } = useClientDay(clientId);
  return useMemo(() => unknownDays(fetchedAt, today, timezone), [fetchedAt, today, timezone]);
}

/**
 * Tells since when the records of a range of days may be missing here, if they may. After an outage
 * those of today are as unknown as yesterday's.
 */
export function useUnfetchedSince(clientId: ClientId) {
  const [first] = useUnknownDays(clientId);
  const { today } = useClientDay(clientId);
  return (from: string, to = from) => (first && first <= to && from <= today ? first : undefined);
}

/** On which a look back at what the client did ends: today, unless that can't be known. */
export function useLastKnownDay(clientId: ClientId): string {
  const [first] = useUnknownDays(clientId);
  const { today } = useClientDay(clientId);
  return first ?? today;
}

/** The same for queries that start before their screen is drawn. */
export function lastKnownDay(clientId: string): string {
  const { today, timezone } = clientDay(clientId);
  return unknownDays(useSyncStore.getState().recordsFetchedAt, today, timezone)[0] ?? today;
}

/**
 * As of which day analytics are computed: today, unless what people did since can't be known. It is
 * one for all clients, and so a day of this machine.
 */
export function useDayOfAnalytics(): string {
  const fetchedAt = useSyncStore((sync) => sync.recordsFetchedAt);
  return useSyncExternalStore(everyFullMinute, () =>
    todayLocalKey(new Date(knownUntil(fetchedAt, Date.now()))),
  );
}

/** Whether "3 days ago" still holds in analytics. */
export const useAreAnalyticsCurrent = (): boolean => useDayOfAnalytics() === useLocalToday();

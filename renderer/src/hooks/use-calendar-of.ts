/*
 * Builds a client's calendar from their contracts, the client's own day and zone, and the moment
 * the records were fetched.
 */
import { clientCalendar } from '@shared/contracts/client-calendar';
import { useMemo } from 'react';
import type { Id } from '@/lib/query/keys/key';
import { combineReads } from '@/lib/query/read-state';
import { useSyncStore } from '@/stores/sync-store';
import { useClientContracts } from './use-client-contracts';
import { useClientDay } from './use-client-day';

export function useCalendarOf(clientId: Id) {
  const contracts = useClientContracts(clientId);
  const { today, timezone } = useClientDay(clientId);
  const fetchedAt = useSyncStore((sync) => sync.recordsFetchedAt);
  // Until the contracts load, the calendar is built from an empty list; the read state returned
  // beside it tells the two cases apart.
  const calendar = useMemo(
    () => clientCalendar(contracts.data ?? [], { today, timeZone: timezone }, fetchedAt),
    [contracts.data, timezone, fetchedAt, today],
  );
  return { calendar, ...combineReads(contracts) };
}

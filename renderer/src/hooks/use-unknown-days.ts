import { unknownDays } from '@shared/days/unknown-days';
import { useMemo } from 'react';
import { useSyncStore } from '@/stores/sync-store';
import { useClientDay } from './use-client-day';

/** The past days of a client of which this machine may lack records. */
export function useUnknownDays(clientId: string | null | undefined): readonly string[] {
  const fetchedAt = useSyncStore((sync) => sync.recordsFetchedAt);
  const { today, timezone } = useClientDay(clientId);
  return useMemo(() => unknownDays(fetchedAt, today, timezone), [fetchedAt, today, timezone]);
}

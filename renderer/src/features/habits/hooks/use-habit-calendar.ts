import { renewedTerms } from '@shared/contracts/contract-life';
import type { HabitCalendar } from '@shared/habits/habit-days';
import { daysOffFrom, withUnknownDays } from '@shared/training/day-overrides';
import { useMemo } from 'react';
import { useClientContracts } from '@/hooks/use-client-contracts';
import { useClientDay } from '@/hooks/use-client-day';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { useUnknownDays } from '@/hooks/use-unknown-days';
import { whereEquals } from '@/lib/query/filters';
import type { Id } from '@/lib/query/keys/key';
import { combineReads } from '@/lib/query/read-state';

/**
 * The contracts and the vacations over which a client's habits are laid to take their rates. Today
 * counts like a day off, only for what was done on it: what is still open hasn't been missed.
 */
export function useHabitCalendar(clientId: Id) {
  const { timezone: timeZone, today } = useClientDay(clientId);
  const contracts = useClientContracts(clientId);
  const unknownDays = useUnknownDays(clientId);
  const skips = useEntityPageAdvanced(
    'dayOverrides',
    { filters: [whereEquals('user_id', clientId), whereEquals('mode', 'skip')], limit: 1000 },
    { enabled: Boolean(clientId), allPages: true },
  );
  const calendar = useMemo((): HabitCalendar => {
    const daysOff = daysOffFrom(withUnknownDays(skips.data?.items ?? [], unknownDays)).add(today);
    return { terms: renewedTerms(contracts.data ?? [], today), daysOff, timeZone };
  }, [contracts.data, skips.data, unknownDays, timeZone, today]);
  return { calendar, ...combineReads(contracts, skips) };
}

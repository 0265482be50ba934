import { isJudged } from '@shared/contracts/client-calendar';
import { daysOffFrom } from '@shared/contracts/day-overrides';
import type { HabitCalendar } from '@shared/habits/habit-days';
import { useMemo } from 'react';
import { useDayOverrides } from '@/features/day-overrides/hooks/use-day-overrides';
import { useCalendarOf } from '@/hooks/use-calendar-of';
import { useClientDay } from '@/hooks/use-client-day';
import type { Id } from '@/lib/query/keys/key';
import { combineReads } from '@/lib/query/read-state';

/**
 * The days off over which a client's habits are laid to take their rates. Today
 * counts like a day off, only for what was done on it: what is still open hasn't been missed.
 */
export function useHabitCalendar(clientId: Id) {
  const { timezone: timeZone, today } = useClientDay(clientId);
  const { calendar: judged, ...contracts } = useCalendarOf(clientId);
  const { rows: overrides, ...exceptions } = useDayOverrides({ userId: clientId });
  const calendar = useMemo((): HabitCalendar => {
    const daysOff = daysOffFrom(overrides).add(today);
    return { isOff: (day) => daysOff.has(day) || !isJudged(judged, day), timeZone };
  }, [judged, overrides, timeZone, today]);
  return { calendar, ...combineReads(contracts, exceptions) };
}

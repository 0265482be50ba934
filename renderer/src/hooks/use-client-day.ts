/** A client's days are those of their own time zone, wherever the trainer sits. */

import { MINUTE_MS } from '@shared/days/civil-day';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { todayLocalKey } from '@shared/text/format-date';
import { createContext, useCallback, useMemo, useState, useSyncExternalStore } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { everyFullMinute } from '@/lib/day-change';
import { detectTimezone } from '@/lib/timezones';
import { useLookupStore } from '@/stores/lookup-store';

type ClientId = string | null | undefined;

/** The day in a zone. */
export const useTodayIn = (timezone: string): string =>
  useSyncExternalStore(everyFullMinute, () => todayInZone(timezone));

/** The time to the minute. */
export const useCurrentMinute = (): number =>
  useSyncExternalStore(everyFullMinute, () => Date.now() - (Date.now() % MINUTE_MS));

/** The zone of this machine, which may travel. */
export const useMachineTimezone = (): string =>
  useSyncExternalStore(everyFullMinute, detectTimezone);

/** The day on this machine, for what belongs to the trainer rather than to a client. */
export const useLocalToday = (): string => useSyncExternalStore(everyFullMinute, todayLocalKey);

/**
 * Today, or whatever else is given, until the user chooses a day, and again on the user's next
 * morning. Stays while something that was begun for the chosen day `isHeld` open.
 */
export function useChosenDay(today: string, isHeld = false, initial?: string) {
  const now = useLocalToday();
  const [{ day = today, madeOn }, setChoice] = useState({ day: initial, madeOn: now });
  const choose = useCallback((chosen: string) => setChoice({ day: chosen, madeOn: now }), [now]);
  return [isHeld || madeOn === now ? day : today, choose] as const;
}

/** The zone of the client's profile; undefined while there is no usable one. */
export function useClientTimezone(clientId: ClientId): string | undefined {
  const stored = useLookupStore(({ profiles }) => profiles.get(clientId ?? '')?.timezone);
  const { timezone, source } = resolveClientZone(stored);
  return source === 'profile' ? timezone : undefined;
}

/** The client's zone as far as anybody knows: without a usable one, that of this machine. */
export function useClockZone(clientId: ClientId): string {
  const own = useMachineTimezone();
  return useClientTimezone(clientId) ?? own;
}

/** The client's zone for what is drawn within a client's record, and doesn't know whose it is. */
export const ClientZoneContext = createContext<string | undefined>(undefined);

/** By client id; UTC for a client without a usable zone. */
export function useClientTimezones(clientIds: readonly string[]): ReadonlyMap<string, string> {
  const stored = useLookupStore(
    useShallow(({ profiles }) => new Map(clientIds.map((id) => [id, profiles.get(id)?.timezone]))),
  );
  return useMemo(
    () => new Map([...stored].map(([id, zone]) => [id, resolveClientZone(zone).timezone])),
    [stored],
  );
}

/** What `useClientDay` would return, for queries that start before their screen is drawn. */
export function clientDay(clientId: ClientId) {
  const stored = useLookupStore.getState().profiles.get(clientId ?? '')?.timezone;
  const { timezone } = resolveClientZone(stored);
  return { today: todayInZone(timezone), timezone };
}

/** `today` is a `YYYY-MM-DD` key that turns at the client's midnight. */
export function useClientDay(clientId: ClientId): {
  readonly today: string;
  readonly timezone: string;
} {
  const { timezone } = resolveClientZone(useClientTimezone(clientId));
  const today = useTodayIn(timezone);
  return useMemo(() => ({ today, timezone }), [today, timezone]);
}

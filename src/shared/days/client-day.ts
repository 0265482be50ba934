/**
 * A client's figures are counted on the client's calendar, so they don't change when a trainer in
 * another time zone opens the page.
 */
import { todayLocalKey } from '../text/format-date';
import { addDays, dateOnly, ymdUtc } from './civil-day';
import { localClock, zonedParts } from './zoned-clock';

export const DEFAULT_TIMEZONE = 'UTC';

export type Instant = Date | string | number | null | undefined;
export type Zone = string | null | undefined;

/** A client's day, and the zone whose day it is. */
export interface ClientDay {
  readonly today: string;
  readonly timeZone: string;
}

export interface ClientZone {
  readonly timezone: string;
  readonly source: 'profile' | 'entity' | 'default';
}

export const isUsableTimezone = (value: unknown): value is string =>
  typeof value === 'string' && zonedParts(0, value) !== null;

/** The profile's zone, else the one stored with the entity at hand, else UTC. */
export function resolveClientZone(profileTimezone: unknown, entityTimezone?: unknown): ClientZone {
  if (isUsableTimezone(profileTimezone)) {
    return { timezone: profileTimezone.trim(), source: 'profile' };
  }
  if (isUsableTimezone(entityTimezone)) {
    return { timezone: entityTimezone.trim(), source: 'entity' };
  }
  return { timezone: DEFAULT_TIMEZONE, source: 'default' };
}

/** Milliseconds since the epoch; null for a missing or unreadable instant. */
export function instantMs(instant: Instant): number | null {
  if (instant === null || instant === undefined) return null;
  const time = new Date(instant).getTime();
  return Number.isNaN(time) ? null : time;
}

function dayOf(instant: Instant, zone: Zone, withoutZone: (time: number) => string): string | null {
  // A stored day is that day everywhere. Read as UTC midnight it would slip back west of UTC.
  const stored = dateOnly(instant);
  if (stored === instant) return stored;
  const time = instantMs(instant);
  return time === null ? null : (zonedParts(time, zone)?.day ?? withoutZone(time));
}

/** The day of an instant in a zone; in UTC when the zone is missing or unknown. */
export const dayKeyInZone = (instant: Instant, zone: Zone): string | null =>
  dayOf(instant, zone, ymdUtc);

/** The day of an instant in a zone; on this machine's calendar when the zone is missing or unknown. */
export const localDay = (instant: Instant, zone?: Zone): string | null =>
  dayOf(instant, zone, (time) => todayLocalKey(new Date(time)));

export const todayInZone = (zone: Zone, at: Instant = Date.now()): string =>
  dayKeyInZone(at, zone) ?? todayInZone(zone);

export const dayInZonePlus = (zone: Zone, days: number): string => addDays(todayInZone(zone), days);

/** The day on which a part was added to a plan; null for one that the plan was made with. */
export function addedLater(part: Instant, plan: Instant, zone: Zone): string | null {
  const [added, made] = [dayKeyInZone(part, zone), dayKeyInZone(plan, zone)];
  return added && made && added > made ? added : null;
}

/** `YYYY-MM-DD HH:MM` on the clocks of a zone; empty for a missing instant. */
export function localMoment(instant: Instant, zone: Zone): string {
  const time = instantMs(instant);
  return time === null ? '' : `${dayKeyInZone(time, zone)} ${localClock(time, zone ?? '') ?? ''}`;
}

/** Whether an hour was over when something was assigned on that day, so that it asked nobody then. */
export const wasOver = (day: string, time: string, assigned: string): boolean =>
  time !== '' && assigned.startsWith(day) && `${day} ${time}` < assigned;

/** A session belongs to the day it was scheduled for, else to the day on which it was started. */
export const workoutDayKey = (
  scheduledDate: string | null | undefined,
  startedAt: Instant,
  zone?: Zone,
): string | null => dateOnly(scheduledDate) ?? localDay(startedAt, zone);

/** As of a day: one done ahead of its own day counts when it was done, until that day has come. */
export const workoutDayBy = (
  today: string,
  scheduledDate: string | null | undefined,
  startedAt: Instant,
  zone?: Zone,
): string | null =>
  workoutDayKey((dateOnly(scheduledDate) ?? '') > today ? null : scheduledDate, startedAt, zone);

/** A session's start in milliseconds; null if it wasn't on the day for which the session counts. */
export const workoutStart = (day: string | null, startedAt: Instant, zone?: Zone): number | null =>
  localDay(startedAt, zone) === day ? instantMs(startedAt) : null;

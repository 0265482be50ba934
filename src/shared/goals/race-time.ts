import { dateOnly, daysBetween } from '../days/civil-day';
import { twoDigits } from '../text/clock-text';
import { lookupActivityType } from '../training/activity-catalogue';
import type { ActivityFamily } from '../training/activity-types';

export const UNREADABLE_RACE_TIME = -1;

/** Reads `h:mm`, or `h:mm:ss`, as seconds. An empty text means no time, which is not an error. */
export function parseRaceTime(text: string): number | null {
  if (!text.trim()) return null;
  const [, hours, minutes, seconds = 0] =
    /^(\d{1,3}):([0-5]\d)(?::([0-5]\d))?$/.exec(text.trim()) ?? [];
  return hours
    ? Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds)
    : UNREADABLE_RACE_TIME;
}

/** The most seconds that anybody takes for a kilometre. */
const SLOWEST: Partial<Record<ActivityFamily, number>> = { cycle: 900, swim: 7200 };
const SLOWEST_ON_FOOT = 1800;

/**
 * Whether the text can't be read, or is probably meant as minutes: "45:00" for ten kilometres would be
 * 45 hours. With its seconds written a time can mean only one thing.
 */
export function isRaceTimeOdd(text: string, km: number | null, sport: string): boolean {
  const seconds = parseRaceTime(text) ?? 0;
  if (seconds === UNREADABLE_RACE_TIME) return true;
  if (text.split(':').length > 2) return false;
  const slowest = SLOWEST[lookupActivityType(sport)?.family ?? 'run'] ?? SLOWEST_ON_FOOT;
  return km ? seconds / km > slowest : seconds >= 10 * 3600;
}

/** With its seconds, as "45:00" could be read as minutes. */
export function formatRaceTime(total: number): string {
  const whole = Math.round(total);
  const [minutes, seconds] = [Math.floor(whole / 60) % 60, whole % 60].map(twoDigits);
  return `${Math.floor(whole / 3600)}:${minutes}:${seconds}`;
}

/** Days until the race; negative after it. */
export function raceCountdown(raceDay: string | null | undefined, today: string): number | null {
  const day = dateOnly(raceDay);
  return day ? daysBetween(today, day) : null;
}

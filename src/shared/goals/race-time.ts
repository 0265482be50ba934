import { dateOnly, daysBetween } from '../days/civil-day';
import { twoDigits } from '../text/clock-text';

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

/** Seconds are written only when there are some, so that editing a goal never drops them. */
export function formatRaceTime(total: number): string {
  const whole = Math.round(total);
  const seconds = whole % 60;
  const hoursMinutes = `${Math.floor(whole / 3600)}:${twoDigits(Math.floor(whole / 60) % 60)}`;
  return seconds ? `${hoursMinutes}:${twoDigits(seconds)}` : hoursMinutes;
}

/** Days until the race; negative after it. */
export function raceCountdown(raceDay: string | null | undefined, today: string): number | null {
  const day = dateOnly(raceDay);
  return day ? daysBetween(today, day) : null;
}

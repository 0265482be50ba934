import { dateOnly, daysBetween } from '../days/civil-day';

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
  const padded = (value: number) => `:${String(value).padStart(2, '0')}`;
  return `${Math.floor(whole / 3600)}${padded(Math.floor(whole / 60) % 60)}${whole % 60 ? padded(whole % 60) : ''}`;
}

/** Days until the race; negative after it. */
export function raceCountdown(raceDay: string | null | undefined, today: string): number | null {
  const day = dateOnly(raceDay);
  return day ? daysBetween(today, day) : null;
}

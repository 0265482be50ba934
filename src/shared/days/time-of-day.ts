import { twoDigits } from '../text/clock-text';

export interface TimeOfDay {
  hour: number;
  minute: number;
}

/** Reads `8:05`, `08:05` and `08:05:00`. */
export function parseScheduledTime(text: string | null | undefined): TimeOfDay | null {
  const [, hour, minute] = /^(\d{1,2}):(\d{2})(:\d{2})?$/.exec(text ?? '') ?? [];
  const time = { hour: Number(hour), minute: Number(minute) };
  return time.hour < 24 && time.minute < 60 ? time : null;
}

export const formatTimeOfDay = ({ hour, minute }: TimeOfDay): string =>
  `${twoDigits(hour)}:${twoDigits(minute)}`;

/** The `HH:MM` form of a time of day, in which times compare as text; empty for anything else. */
export function clock(value: unknown): string {
  const time = typeof value === 'string' ? parseScheduledTime(value.trim()) : null;
  return time ? formatTimeOfDay(time) : '';
}

import { isFiniteNumber } from '../core/guards';
import { formatMinutesSeconds, parseMinutesSeconds } from '../text/clock-text';

type Amount = number | null | undefined;

/** Durations are stored in seconds; only the intervals of an activity show minutes. */
export const ACTIVITY_DURATION_INPUT_UNIT = 'min';

export const durationSecondsToMinutes = (seconds: Amount): number | null =>
  isFiniteNumber(seconds) ? Math.round((seconds / 60) * 100) / 100 : null;

export const durationMinutesToSeconds = (minutes: Amount): number | null =>
  isFiniteNumber(minutes) ? Math.round(minutes * 60) : null;

/** The scale of a field for an interval's duration. */
export const INTERVAL_MINUTES = {
  unit: ACTIVITY_DURATION_INPUT_UNIT,
  step: 0.5,
  type: 'decimal',
  toShown: durationSecondsToMinutes,
  toStored: durationMinutesToSeconds,
} as const;

export function formatPace(secondsPerKm: Amount): string {
  if (!isFiniteNumber(secondsPerKm) || secondsPerKm < 0) return '';
  return formatMinutesSeconds(secondsPerKm);
}

/** "5:30", "5.30" or bare seconds. "5:3" is 5:03, since the trainer may still be typing. */
export function parsePace(text: string): number | null {
  const [, first, seconds] = /^(\d+)(?:[:.](\d*))?$/.exec(text.trim()) ?? [];
  if (first === undefined) return null;
  return seconds === undefined ? Number(first) : Number(first) * 60 + Number(seconds);
}

const bareSeconds = (text: string) => (/^\s*\d{1,5}\s*$/.test(text) ? parsePace(text) : null);

/** What is typed into a field for a pace. Nobody takes an hour, so from 60 on "330" are seconds. */
export function readPace(text: string): number | null {
  const seconds = bareSeconds(text) ?? 0;
  return seconds >= 60 ? seconds : parseMinutesSeconds(text);
}

/** A rest of "90" is typed in seconds, as in a set's column for it. */
export const readRest = (text: string): number | null =>
  bareSeconds(text) ?? parseMinutesSeconds(text);

import { addDays, dateOnly, earlierDay } from '../days/civil-day';
import { todayLocalKey } from '../text/format-date';

type Day = string | null | undefined;

/** The one pause that a habit's row holds. */
export interface StoredPause {
  readonly paused_from?: Day;
  readonly paused_until?: Day;
}

/** Null pauses until the habit is resumed. */
export const PAUSE_LENGTHS = [1, 3, 7, 14, null] as const;

/** Both bounds count. Without `pausedFrom` there is no pause. */
export function isHabitPauseActive(
  pausedUntil: Day,
  { pausedFrom, today = todayLocalKey() }: { readonly pausedFrom: Day; readonly today?: string },
): boolean {
  const from = dateOnly(pausedFrom);
  return from !== null && from <= today && today <= (dateOnly(pausedUntil) ?? today);
}

/** An open pause sends its end as null, or the end of an earlier pause would cut it short. */
export const pauseColumns = (today: string, days: number | null) => ({
  paused_from: today,
  paused_until: days === null ? null : addDays(today, Math.max(1, Math.trunc(days)) - 1),
});

/**
 * A pause in place of the stored one, whose past days must stay excused. None at all ends the other
 * one with yesterday, and a new one goes on where the other one ended.
 */
export function pauseAfter(stored: StoredPause, next: StoredPause, today: string): StoredPause {
  const [began, from] = [dateOnly(stored.paused_from), dateOnly(next.paused_from)];
  const dayBefore = addDays(from ?? today, -1);
  if (began === null || began > dayBefore) return next;
  const ended = earlierDay(dateOnly(stored.paused_until) ?? dayBefore, dayBefore);
  if (from === null) return { paused_from: began, paused_until: ended };
  return ended === dayBefore ? { ...next, paused_from: began } : next;
}

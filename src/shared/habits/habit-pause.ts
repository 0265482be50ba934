import { addDays, dateOnly } from '../days/civil-day';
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
 * A pause in place of the stored one, whose days must stay excused: it goes on where the other one
 * ended, and none at all ends the other one with yesterday.
 */
export function pauseAfter(stored: StoredPause, next: StoredPause, today: string): StoredPause {
  const from = dateOnly(next.paused_from);
  const dayBefore = addDays(from ?? today, -1);
  const wasPaused = isHabitPauseActive(stored.paused_until, {
    pausedFrom: stored.paused_from,
    today: dayBefore,
  });
  if (!wasPaused) return next;
  const paused_until = from === null ? dayBefore : (next.paused_until ?? null);
  return { paused_from: stored.paused_from ?? null, paused_until };
}

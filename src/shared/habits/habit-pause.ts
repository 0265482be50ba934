import { addDays, dateOnly } from '../days/civil-day';
import { todayLocalKey } from '../text/format-date';

type Day = string | null | undefined;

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

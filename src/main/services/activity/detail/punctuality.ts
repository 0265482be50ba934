import { daysBetween } from '@shared/days/civil-day';
import { dayKeyInZone, instantMs } from '@shared/days/client-day';
import { parseScheduledTime, type TimeOfDay } from '@shared/days/time-of-day';
import { localClock } from '@shared/days/zoned-clock';

const ON_TIME_GRACE_MINUTES = 60;
const DAY_MINUTES = 1440;

const minuteOf = ({ hour, minute }: TimeOfDay): number => hour * 60 + minute;

/**
 * Whether a dose was taken on time by the client's clock, also across midnight. Null if unknown.
 * Without the day on which it was due, that is the one nearest to its completion.
 */
export function punctuality(
  scheduledTime: string | null | undefined,
  completedAt: string | null | undefined,
  timeZone: string,
  scheduledDay?: string,
): boolean | null {
  const due = parseScheduledTime(scheduledTime);
  const completed = instantMs(completedAt);
  const done = completed === null ? null : parseScheduledTime(localClock(completed, timeZone));
  if (!due || !done) return null;
  const late = minuteOf(done) - minuteOf(due);
  const doneDay = dayKeyInZone(completedAt, timeZone);
  const days =
    scheduledDay && doneDay ? daysBetween(scheduledDay, doneDay) : -Math.round(late / DAY_MINUTES);
  return Math.abs(days * DAY_MINUTES + late) < ON_TIME_GRACE_MINUTES;
}

import { instantMs } from '@shared/days/client-day';
import { parseScheduledTime } from '@shared/days/time-of-day';
import { localClock } from '@shared/days/zoned-clock';

const ON_TIME_GRACE_MINUTES = 60;
const DAY_MINUTES = 1440;

/** Whether a dose was taken on time by the client's clock, also across midnight. Null if unknown. */
export function punctuality(
  scheduledTime: string | null | undefined,
  completedAt: string | null | undefined,
  timeZone: string,
): boolean | null {
  const due = parseScheduledTime(scheduledTime);
  const completed = instantMs(completedAt);
  const done = completed === null ? null : parseScheduledTime(localClock(completed, timeZone));
  if (!due || !done) return null;
  const apart = Math.abs((done.hour - due.hour) * 60 + done.minute - due.minute);
  return Math.min(apart, DAY_MINUTES - apart) < ON_TIME_GRACE_MINUTES;
}

import { workoutDayKey } from '@shared/days/client-day';
import { formatHoursMinutesSeconds } from '@shared/text/clock-text';
import { formatAs } from '@shared/text/format-date';
import { joinFacts } from '@shared/text/join-facts';
import type { SessionListItem } from '@shared/training/session-views';
import { formatDistanceMeters, formatShortMonthDate, NO_VALUE } from '@/lib/format';

/** "01:30", and from an hour on "1:01:30". */
export const formatDuration = (seconds: number): string =>
  formatHoursMinutesSeconds(seconds).padStart(5, '0');

/** An unreadable date is shown as it is stored. */
export const formatSessionDate = (value: string | null | undefined, timezone?: string): string =>
  formatShortMonthDate(value, value || NO_VALUE, timezone);

/** The client's day under which a session's override is filed; empty without any date. */
export const overrideDateKey = (
  { scheduledDate, startedAt }: Pick<SessionListItem, 'scheduledDate' | 'startedAt'>,
  timezone?: string,
): string => workoutDayKey(scheduledDate, startedAt, timezone) ?? startedAt?.slice(0, 10) ?? '';

/** Date, duration and distance of a recording; what is missing is left out. */
export function recordingFacts(
  at: string | null,
  {
    durationSeconds: seconds,
    distanceMetres: metres,
  }: { durationSeconds: number | null; distanceMetres: number | null },
  locale: string,
  timezone?: string,
): string {
  return joinFacts(
    formatAs('shortMonthDate', locale)(at, '', timezone),
    seconds !== null && seconds >= 0 && formatHoursMinutesSeconds(Math.round(seconds)),
    metres !== null && metres > 0 && formatDistanceMeters(metres, 'metric', locale),
  );
}

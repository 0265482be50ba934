import { parseScheduledTime, type TimeOfDay } from '../days/time-of-day';
import { dtstartFromDay } from './nominal-day';
import { getOccurrencesBetween } from './occurrences';

export interface ScheduledOccurrence {
  /** Midnight of the day in UTC. */
  date: Date;
  /** The `HH:MM` that it was made from; null for a day without a time. */
  scheduledTime: string | null;
  dateTime: Date;
}

/** A rule decides the days, a list of times what happens on each of them. */
export function expandScheduledOccurrences(
  text: string | null | undefined,
  dtstart: Date,
  from: Date,
  to: Date,
  times: readonly string[] = [],
): ScheduledOccurrence[] {
  const at = (date: Date, scheduledTime: string | null, { hour, minute }: TimeOfDay) => ({
    date,
    scheduledTime,
    dateTime: new Date(date.getTime() + (hour * 60 + minute) * 60_000),
  });
  return getOccurrencesBetween(text, dtstart, from, to)
    .map(dtstartFromDay)
    .flatMap((date) => {
      // Noon is on the right day in nearly every zone.
      if (!times.length) return at(date, null, { hour: 12, minute: 0 });
      return times.flatMap((text) => {
        const time = parseScheduledTime(text);
        return time ? at(date, text, time) : [];
      });
    })
    .sort((a, b) => a.dateTime.getTime() - b.dateTime.getTime());
}

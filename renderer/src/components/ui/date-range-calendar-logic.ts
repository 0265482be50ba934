import { dtstartFromDay } from '@/lib/rrule/rrule-utils';
import { shiftMonth } from './day-picker-logic';

/**
 * Days are `YYYY-MM-DD` strings: they compare in the order of the calendar and have no time zone.
 */
export interface DayRange {
  from: string | null;
  to: string | null;
}

export type DayPosition = 'start' | 'ende' | 'innen' | 'außerhalb';

/** What a click on a day makes of a range. The earlier day is always the start. */
export function nextRangeSelection({ from, to }: DayRange, day: string): DayRange {
  if (!from || to) return { from: day, to: null };
  return day < from ? { from: day, to: from } : { from, to: day };
}

/** Where a day is in a range; the preview is the day under the pointer of a half-set one. */
export function dayPosition(
  day: string,
  { from, to }: DayRange,
  preview?: string | null,
): DayPosition {
  if (!from) return 'außerhalb';
  const other = to ?? preview ?? from;
  const [start, end] = other < from ? [other, from] : [from, other];
  if (day === start) return 'start';
  if (day === end) return 'ende';
  return day > start && day < end ? 'innen' : 'außerhalb';
}

/** The month that a calendar opens with: where the range ends, else the present one. */
export const initialAnchor = ({ from, to }: DayRange, today: string): Date =>
  shiftMonth(dtstartFromDay(to ?? from ?? today), 0);

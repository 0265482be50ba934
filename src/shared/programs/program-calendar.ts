import { addDays, daysBetween } from '../days/civil-day';
import type { DayTerm } from '../days/day-term';

/** Where the client's calendar has a program: its plans may have been moved, ended or deleted there. */
export interface ProgramCalendar {
  /** The days of all its plans; null where none is in force. */
  readonly term: DayTerm | null;
  /** The last day of a plan that ends before its last workout. */
  readonly cutAt: string | null;
  /** The first days of the weeks that have a workout, by their numbers. */
  readonly weeks: Readonly<Partial<Record<number, string>>>;
}

/** The first day of a week as the program itself counts. */
const ownStart = (startDate: string, week: number): string => addDays(startDate, (week - 1) * 7);

/** The first day of a week where it stands now. One that was added later comes as the program counts. */
export const weekStart = (
  startDate: string,
  week: number,
  calendar: ProgramCalendar | undefined,
): string => calendar?.weeks[week] ?? ownStart(startDate, week);

/** By how many days the calendar has the program later than it counts itself. */
export function daysPutOff(startDate: string, { weeks }: ProgramCalendar): number {
  const [week, day] = Object.entries(weeks).at(-1) ?? [];
  return day ? daysBetween(ownStart(startDate, Number(week)), day) : 0;
}

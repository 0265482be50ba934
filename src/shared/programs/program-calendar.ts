import { addDays } from '../days/civil-day';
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
  calendar: ProgramCalendar | null | undefined,
): string => calendar?.weeks[week] ?? ownStart(startDate, week);

/** The next week, if that and all after it begin on other days in the calendar than the program counts. */
export function movedWeek(startDate: string, { weeks }: ProgramCalendar, today: string) {
  const ahead = Object.entries(weeks).flatMap(([number, now = '']) =>
    now < today ? [] : { week: Number(number), before: ownStart(startDate, Number(number)), now },
  );
  return ahead.every(({ before, now }) => before !== now) ? ahead[0] : undefined;
}

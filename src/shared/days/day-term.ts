import { earlierDay, laterDay } from './civil-day';

/** The days from one through another, both counted. Null is unbounded. */
export interface DayTerm {
  readonly from: string | null;
  readonly to: string | null;
}

/** Null covers no day. */
export const coversDay = (term: DayTerm | null, day: string): boolean =>
  term !== null && (term.from ?? day) <= day && day <= (term.to ?? day);

/** Whether its last day has passed. Null is over from the start. */
export const hasEnded = (term: DayTerm | null | undefined, today: string): boolean =>
  term === null || (term?.to ?? today) < today;

/** The days that lie in both terms; null when there are none. */
export function overlap(a: DayTerm | null, b: DayTerm | null): DayTerm | null {
  if (!a || !b) return null;
  const from = a.from && b.from ? laterDay(a.from, b.from) : (a.from ?? b.from);
  const to = a.to && b.to ? earlierDay(a.to, b.to) : (a.to ?? b.to);
  return from && to && to < from ? null : { from, to };
}

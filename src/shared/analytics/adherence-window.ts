import { eachDay } from '../days/civil-day';

/** The days over which a client is graded against the plan. */
export interface AdherenceWindow {
  readonly start: string;
  readonly end: string;
  /** The client's running day. Without one the window is graded in full. */
  readonly today: string | null;
  readonly days: readonly string[];
  readonly countableDays: readonly string[];
}

/** The running day is never graded: who trains in the evening hasn't missed it in the morning. */
export const adherenceDayCounts = (day: string, today?: string | null): boolean =>
  !today || day < today;

export function windowFromRange(
  start: string,
  end: string,
  today?: string | null,
): AdherenceWindow {
  const days = eachDay(start, end);
  const countableDays = days.filter((day) => adherenceDayCounts(day, today));
  return { start, end, today: today ?? null, days, countableDays };
}

import { clamp } from '@shared/core/numbers';
import { addDays, DAY_MS, daysBetween } from '@shared/days/civil-day';
import { type ClientDay, todayInZone } from '@shared/days/client-day';
import { firstInstantOfDay } from '@shared/days/zoned-clock';

export const isoInstant = (time: number): string => new Date(time).toISOString();

export const daysBefore = (time: number, days: number): number => time - days * DAY_MS;

/** Whole spans of 24 hours, and 0 for an instant that is still to come. */
export const daysSince = (time: number, now: number): number =>
  Math.max(0, Math.floor((now - time) / DAY_MS));

/** Days on the client's calendar: last night was one day ago, however few hours have passed. */
export const calendarDaysSince = (time: number, { timeZone, today }: ClientDay): number =>
  Math.max(0, daysBetween(todayInZone(timeZone, time), today));

/** The beginning of the client's last days, of which today is one. */
export const startOfLastDays = (days: number, { timeZone, today }: ClientDay): number =>
  firstInstantOfDay(addDays(today, 1 - days), timeZone).getTime();

/** Null without instants. */
export const latestOf = (times: readonly number[]): number | null =>
  times.length ? times.reduce((latest, time) => Math.max(latest, time)) : null;

/** What happened at a known instant, in milliseconds since the epoch. */
export interface Timed {
  readonly at: number;
}

/** `from` is included, `to` is not. */
export const between = <T extends Timed>(items: readonly T[], from: number, to = Infinity): T[] =>
  items.filter(({ at }) => at >= from && at < to);

/** A window length that a page requested, in whole days up to a year; 90 when it named none. */
export const windowDaysOf = (asked: unknown): number =>
  typeof asked === 'number' && Number.isFinite(asked) ? clamp(Math.floor(asked), 1, 365) : 90;

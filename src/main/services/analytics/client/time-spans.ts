import { clamp } from '@shared/core/numbers';
import { DAY_MS } from '@shared/days/civil-day';

export const isoInstant = (time: number): string => new Date(time).toISOString();

export const daysBefore = (time: number, days: number): number => time - days * DAY_MS;

/** Whole spans of 24 hours, and 0 for an instant that is still to come. */
export const daysSince = (time: number, now: number): number =>
  Math.max(0, Math.floor((now - time) / DAY_MS));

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

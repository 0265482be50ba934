import { DAY_MS } from '../days/civil-day';
import { lastOccurrence, occurrencesWithin, type Recurrence } from './expander';
import { midnightOf, occurrenceWeekday } from './nominal-day';
import { parseRRuleString } from './rule-text';

type RuleText = string | null | undefined;

/** A rule ready to be expanded; null for a blank text, and for a series that ends on no day. */
export function createRRuleInstance(text: RuleText, dtstart = new Date()): Recurrence | null {
  if (!text?.trim()) return null;
  const state = parseRRuleString(text);
  const start = dtstart.getTime();
  const until = state.endType === 'until' ? Date.parse(`${state.until}T23:59:59Z`) : Infinity;
  if (Number.isNaN(start) || Number.isNaN(until)) return null;
  return {
    freq: state.freq,
    interval: Math.max(1, state.interval),
    start,
    until,
    count: state.count && state.count > 0 ? state.count : Infinity,
    weekdays: state.byDayEntries,
    monthDays: state.byMonthDay,
    months: state.byMonth,
    setPositions: state.bySetPos,
    hours: state.byHour,
    minutes: state.byMinute,
    weekStart: state.wkst ?? 0,
  };
}

function collect(
  rule: Recurrence | null,
  from: number,
  to: number,
  count = Number.POSITIVE_INFINITY,
): Date[] {
  const found: Date[] = [];
  if (!rule || !(count > 0)) return found;
  for (const at of occurrencesWithin(rule, from, to)) {
    found.push(new Date(at));
    if (found.length >= count) break;
  }
  return found;
}

export const getNextOccurrences = (text: RuleText, dtstart: Date, count: number): Date[] =>
  collect(createRRuleInstance(text, dtstart), dtstart.getTime(), Infinity, count);

/** Both ends are included; `COUNT` and `INTERVAL` count from the start all the same. */
export const getOccurrencesBetween = (
  text: RuleText,
  dtstart: Date,
  from: Date,
  to: Date,
  limit?: number,
): Date[] => collect(createRRuleInstance(text, dtstart), from.getTime(), to.getTime(), limit);

/** From today on, in the rhythm of the anchor: every other week stays on the anchor's weeks. */
export const getUpcomingOccurrences = (
  text: RuleText,
  anchor: Date,
  today: Date,
  count: number,
): Date[] => collect(createRRuleInstance(text, anchor), today.getTime(), Infinity, count);

export const nextOccurrence = (text: RuleText, dtstart: Date, after: Date): Date | null =>
  collect(createRRuleInstance(text, dtstart), after.getTime() + 1, Infinity, 1)[0] ?? null;

/** At the instant itself, or before. */
export function previousOccurrence(text: RuleText, dtstart: Date, at: Date): Date | null {
  const rule = createRRuleInstance(text, dtstart);
  const last = rule && lastOccurrence(rule, at.getTime());
  return last === null ? null : new Date(last);
}

/** The occurrences of so many days from a midnight on. */
const inDays = (text: RuleText, dtstart: Date, midnight: number, days: number): Date[] =>
  collect(createRRuleInstance(text, dtstart), midnight, midnight + days * DAY_MS - 1);

export const occurrencesOnDay = (text: RuleText, dtstart: Date, day: Date): Date[] =>
  inDays(text, dtstart, midnightOf(day.getTime()), 1);

export const occursOnDate = (text: RuleText, dtstart: Date, day: Date): boolean =>
  occurrencesOnDay(text, dtstart, day).length > 0;

export function occurrencesInMonth(text: RuleText, dtstart: Date, day: Date): Date[] {
  const [year, month] = [day.getUTCFullYear(), day.getUTCMonth()];
  const begin = Date.UTC(year, month);
  return inDays(text, dtstart, begin, (Date.UTC(year, month + 1) - begin) / DAY_MS);
}

/** The week that holds a day and begins on a weekday, 0 = Monday. */
export function occurrencesInWeek(
  text: RuleText,
  dtstart: Date,
  day: Date,
  weekStart: number,
): Date[] {
  const daysBefore = (occurrenceWeekday(day) - weekStart + 7) % 7;
  return inDays(text, dtstart, midnightOf(day.getTime()) - daysBefore * DAY_MS, 7);
}

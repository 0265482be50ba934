/** Rules in day keys, for everything that is planned by the day. */
import {
  addDays,
  DAY_MS,
  daysBetween,
  isDayKey,
  laterDay,
  utcMidnight,
  ymdUtc,
} from '../days/civil-day';
import { getNextOccurrences, getOccurrencesBetween } from './occurrences';
import { isReadableRule, parseRRuleString } from './rule-text';

/**
 * The days from `from` through `to` on which a rule occurs, counted from its anchor. A blank or
 * unreadable rule plans nothing.
 */
export function ruleDaysBetween(
  rule: string | null | undefined,
  anchor: string,
  from: string,
  to: string,
): string[] {
  if (!isReadableRule(rule)) return [];
  const end = new Date(utcMidnight(to).getTime() + DAY_MS - 1);
  const occurrences = getOccurrencesBetween(rule, utcMidnight(anchor), utcMidnight(from), end);
  return [...new Set(occurrences.map(ymdUtc))];
}

export const rruleOccursOn = (rule: string | null | undefined, anchor: string, day: string) =>
  ruleDaysBetween(rule, anchor, day, day).length > 0;

/** The last day of a rule that begins so late that it never occurs, or null. */
export function endedBefore(rule: string | null | undefined, start: string): string | null {
  const { until } = parseRRuleString(rule);
  return isDayKey(until) && !getNextOccurrences(rule, utcMidnight(start), 1)[0] ? until : null;
}

const LAST_DAY = /(?<=\bUNTIL=)\d{8}/i;
/** Nobody counts what comes for longer. Other programs write the year 9999 for "forever". */
const MOST_DAYS_COUNTED = 1000;

/**
 * A rule whose first day moves. It ends as much later, and as near to that as it can with as many occurrences
 * as before: four Mondays stay four from a Tuesday on. Those before `since` asked for nothing.
 */
export function movedRule(rule: string, first: string, days: number, since = first): string {
  const { until } = parseRRuleString(rule);
  if (!isDayKey(until) || (days === 0 && since === first)) return rule;
  const endingOn = (day: string) => rule.replace(LAST_DAY, day.replaceAll('-', ''));
  const asMuchLater = addDays(until, days);
  if (!isDayKey(asMuchLater)) return rule;
  if (daysBetween(first, until) > MOST_DAYS_COUNTED) return endingOn(asMuchLater);
  const end = new Date(utcMidnight(until).getTime() + DAY_MS - 1);
  const from = utcMidnight(laterDay(since, first));
  const { length } = getOccurrencesBetween(rule, utcMidnight(first), from, end);
  const start = utcMidnight(addDays(first, days));
  const goingOn = endingOn(addDays(asMuchLater, MOST_DAYS_COUNTED));
  const coming = getNextOccurrences(goingOn, start, length + 1).map(ymdUtc);
  const [last, next] = [coming[length - 1], coming[length]];
  const moved = laterDay(asMuchLater, last ?? '');
  return endingOn(next && moved >= next ? (last ?? addDays(next, -1)) : moved);
}

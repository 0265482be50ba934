/** Rules in day keys, for everything that is planned by the day. */
import { DAY_MS, isDayKey, utcMidnight, ymdUtc } from '../days/civil-day';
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

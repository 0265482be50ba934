/** On which days a supplement rule fires, counted from its anchor day. */
import {
  dayOfParts,
  dayParts,
  daysBetween,
  daysInMonth,
  isoMonday,
  isoWeekday,
  toDayKey,
} from '../days/civil-day';
import { parseSupplementRule, type SupplementRule } from './rule';

/** A century of months. With `MAX_ENUMERATED` it bounds the work for a far target or a huge count. */
const MAX_PERIOD_STEPS = 1200;
const MAX_ENUMERATED = 10_000;
const CAP_REACHED = -1;

const distinctAscending = (numbers: readonly number[]): number[] =>
  [...new Set(numbers)].sort((a, b) => a - b);

function namedDays(rule: SupplementRule, anchor: string, year: number, month: number): number[] {
  const last = daysInMonth(year, month);
  if (rule.byMonthDay.length) return rule.byMonthDay.map((day) => (day > 0 ? day : last + day + 1));
  if (!rule.byDay.length) return [dayParts(anchor).dayOfMonth];

  const firstWeekday = isoWeekday(dayOfParts({ year, month, dayOfMonth: 1 }));
  return rule.byDay.flatMap(({ weekday, ordinal }) => {
    const first = ((weekday - firstWeekday + 7) % 7) + 1;
    const days = [0, 7, 14, 21, 28].map((offset) => first + offset).filter((day) => day <= last);
    return ordinal === null ? days : (days.at(ordinal > 0 ? ordinal - 1 : ordinal) ?? []);
  });
}

/** The days of one month that a monthly or yearly rule selects, ascending. */
export function matchingDomsInMonth(
  rule: SupplementRule,
  anchor: string,
  year: number,
  month: number,
): number[] {
  const last = daysInMonth(year, month);
  const days = namedDays(rule, anchor, year, month);
  return distinctAscending(days.filter((day) => day >= 1 && day <= last));
}

const selectedMonths = (rule: SupplementRule, anchor: string): number[] =>
  rule.byMonth.length ? distinctAscending(rule.byMonth) : [dayParts(anchor).month];

/** Months since the year 0. */
function monthIndex(day: string): number {
  const { year, month } = dayParts(day);
  return year * 12 + month - 1;
}

/** The months of the period that is so many months or years after the anchor's. */
function monthsOfPeriod(rule: SupplementRule, anchor: string, period: number): number[] {
  if (rule.freq !== 'YEARLY') return [monthIndex(anchor) + period];
  const january = (dayParts(anchor).year + period) * 12;
  return selectedMonths(rule, anchor).map((month) => january + month - 1);
}

function daysOfMonth(rule: SupplementRule, anchor: string, index: number): string[] {
  const [year, month] = [Math.floor(index / 12), (index % 12) + 1];
  return matchingDomsInMonth(rule, anchor, year, month).map((dayOfMonth) =>
    dayOfParts({ year, month, dayOfMonth }),
  );
}

/**
 * The position of a day among the occurrences of a monthly or yearly rule, from 1. Null when the
 * day isn't an occurrence, -1 when it is too far out to be counted.
 */
export function periodOrdinal(rule: SupplementRule, anchor: string, day: string): number | null {
  let position = 0;
  for (let step = 0; step < MAX_PERIOD_STEPS; step += 1) {
    for (const month of monthsOfPeriod(rule, anchor, step * rule.interval)) {
      if (month > monthIndex(day)) return null;
      for (const occurrence of daysOfMonth(rule, anchor, month)) {
        if (occurrence < anchor) continue;
        if (occurrence > day || (rule.until !== null && occurrence > rule.until)) return null;
        position += 1;
        if (position > MAX_ENUMERATED) return CAP_REACHED;
        if (occurrence === day) return position;
      }
    }
  }
  return CAP_REACHED;
}

function firesDaily({ interval, count }: SupplementRule, anchor: string, day: string): boolean {
  const index = daysBetween(anchor, day) / interval;
  return Number.isInteger(index) && (count === null || index < count);
}

function firesWeekly(rule: SupplementRule, anchor: string, day: string): boolean {
  const [anchorWeekday, weekday] = [isoWeekday(anchor), isoWeekday(day)];
  const weekdays = rule.byDay.length
    ? distinctAscending(rule.byDay.map((entry) => entry.weekday))
    : [anchorWeekday];
  if (!weekdays.includes(weekday)) return false;
  const period = daysBetween(isoMonday(anchor), isoMonday(day)) / 7 / rule.interval;
  if (!Number.isInteger(period)) return false;

  const beforeAnchor = weekdays.filter((selected) => selected < anchorWeekday).length;
  const index = period * weekdays.length + weekdays.indexOf(weekday) - beforeAnchor;
  return rule.count === null || index < rule.count;
}

function firesByMonth(rule: SupplementRule, anchor: string, day: string): boolean {
  const month = monthIndex(day);
  const period =
    rule.freq === 'YEARLY'
      ? dayParts(day).year - dayParts(anchor).year
      : month - monthIndex(anchor);
  const isSelected =
    period % rule.interval === 0 &&
    monthsOfPeriod(rule, anchor, period).includes(month) &&
    daysOfMonth(rule, anchor, month).includes(day);
  if (!isSelected || rule.count === null) return isSelected;
  const position = periodOrdinal(rule, anchor, day) ?? CAP_REACHED;
  return position !== CAP_REACHED && position <= rule.count;
}

const FIRES = {
  DAILY: firesDaily,
  WEEKLY: firesWeekly,
  MONTHLY: firesByMonth,
  YEARLY: firesByMonth,
} as const;

/** For callers that parse once and ask about many days. Both days are valid day keys. */
export const parsedRuleFiresOn = (rule: SupplementRule, anchor: string, day: string): boolean =>
  day >= anchor &&
  (rule.until === null || day <= rule.until) &&
  FIRES[rule.freq](rule, anchor, day);

export function rruleFiresOn(
  text: string | null | undefined,
  anchorDay: string,
  targetDay: string,
): boolean {
  const [rule, anchor, day] = [parseSupplementRule(text), toDayKey(anchorDay), toDayKey(targetDay)];
  return rule !== null && anchor !== null && day !== null && parsedRuleFiresOn(rule, anchor, day);
}

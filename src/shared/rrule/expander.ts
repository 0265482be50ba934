import { DAY_MS } from '../days/civil-day';
import { occurrenceWeekday } from './nominal-day';
import type { ByDayEntry, FreqOption } from './rule-state';

/** A rule as it is expanded: instants are milliseconds, calendar fields those of UTC. */
export interface Recurrence {
  freq: FreqOption;
  /** At least 1. */
  interval: number;
  /** The series counts from here, and its occurrences have this time of day. */
  start: number;
  /** The last instant of the series, or infinity. */
  until: number;
  count: number;
  weekdays: readonly ByDayEntry[];
  monthDays: readonly number[];
  months: readonly number[];
  setPositions: readonly number[];
  hours: readonly number[];
  minutes: readonly number[];
  weekStart: number;
}

/** No date is after this instant. */
const END_OF_TIME = 8.64e15;

/** The periods that a rule repeats in, numbered. */
interface Periods {
  indexOf: (at: number) => number;
  begin: (index: number) => number;
  /**
   * Weekdays and dates repeat after 400 years: a rule that didn't occur for that many periods in a
   * row never occurs again.
   */
  cycle: number;
}

const monthOf = (at: number): number => {
  const date = new Date(at);
  return (date.getUTCFullYear() - 1970) * 12 + date.getUTCMonth();
};
const beginOfMonth = (month: number): number => Date.UTC(1970, month);

function periodsOf({ freq, weekStart }: Recurrence): Periods {
  switch (freq) {
    case 'daily':
      return {
        indexOf: (at) => Math.floor(at / DAY_MS),
        begin: (day) => day * DAY_MS,
        cycle: 146_097,
      };
    case 'weekly': {
      const firstWeek = (weekStart - occurrenceWeekday(new Date(0))) * DAY_MS;
      return {
        indexOf: (at) => Math.floor((at - firstWeek) / (7 * DAY_MS)),
        begin: (week) => firstWeek + week * 7 * DAY_MS,
        cycle: 20_871,
      };
    }
    case 'monthly':
      return { indexOf: monthOf, begin: beginOfMonth, cycle: 4800 };
    case 'yearly':
      return {
        indexOf: (at) => Math.floor(monthOf(at) / 12),
        begin: (year) => beginOfMonth(year * 12),
        cycle: 400,
      };
  }
}

/** A rule that names no days takes them from its start. */
function namedDays(rule: Recurrence): Pick<Recurrence, 'weekdays' | 'monthDays' | 'months'> {
  const { freq, weekdays, monthDays, months } = rule;
  if (freq === 'daily' || weekdays.length || monthDays.length) return rule;
  const start = new Date(rule.start);
  if (freq === 'weekly') return { ...rule, weekdays: [{ weekday: occurrenceWeekday(start) }] };
  return {
    weekdays,
    monthDays: [start.getUTCDate()],
    months: freq === 'monthly' || months.length ? months : [start.getUTCMonth() + 1],
  };
}

/** One number for a weekday and which one of its month or year it is: 0 for every one. */
const weekdayCode = (weekday: number, ordinal = 0): number => ordinal * 7 + weekday;

/** Which one of its weekday a day is from a month on and, as a negative number, before another. */
function ordinalsOf(day: number, firstMonth: number, endMonth: number): [number, number] {
  const week = 7 * DAY_MS;
  return [
    Math.floor((day - beginOfMonth(firstMonth)) / week) + 1,
    -Math.ceil((beginOfMonth(endMonth) - day) / week),
  ];
}

/** Whether the rule names a day, given by its midnight. */
function dayTest(rule: Recurrence): (day: number) => boolean {
  const { weekdays, monthDays, months } = namedDays(rule);
  const hasOrdinals = rule.freq === 'monthly' || rule.freq === 'yearly';
  const countsInYear = rule.freq === 'yearly' && !months.length;
  const named = {
    months: new Set(months),
    monthDays: new Set(monthDays),
    weekdays: new Set(
      weekdays.map(({ weekday, ordinal }) => weekdayCode(weekday, hasOrdinals ? ordinal : 0)),
    ),
  };

  const isMonthDay = (date: Date, day: number, month: number) =>
    named.monthDays.has(date.getUTCDate()) ||
    named.monthDays.has((day - beginOfMonth(month + 1)) / DAY_MS);

  const isWeekday = (date: Date, day: number, month: number) => {
    const weekday = occurrenceWeekday(date);
    if (named.weekdays.has(weekdayCode(weekday))) return true;
    if (!hasOrdinals) return false;
    const january = month - date.getUTCMonth();
    const ordinals = countsInYear
      ? ordinalsOf(day, january, january + 12)
      : ordinalsOf(day, month, month + 1);
    return ordinals.some((ordinal) => named.weekdays.has(weekdayCode(weekday, ordinal)));
  };

  return (day) => {
    const date = new Date(day);
    if (named.months.size && !named.months.has(date.getUTCMonth() + 1)) return false;
    const month = monthOf(day);
    return (
      (!named.monthDays.size || isMonthDay(date, day, month)) &&
      (!named.weekdays.size || isWeekday(date, day, month))
    );
  };
}

/** The times of an occurrence day, in milliseconds after its midnight. */
function timesOfDay({ start, hours, minutes }: Recurrence): number[] {
  const at = new Date(start);
  const distinct = (values: readonly number[], otherwise: number, end: number) =>
    [...new Set(values.length ? values : [otherwise])]
      .filter((value) => value >= 0 && value < end)
      .sort((a, b) => a - b);
  const rest = at.getTime() - Math.floor(at.getTime() / 60_000) * 60_000;
  return distinct(hours, at.getUTCHours(), 24).flatMap((hour) =>
    distinct(minutes, at.getUTCMinutes(), 60).map((minute) => (hour * 60 + minute) * 60_000 + rest),
  );
}

/** Returns what a rule names in a period, whether or not the series has begun or ended. */
function periodReader(rule: Recurrence, { begin }: Periods): (period: number) => number[] {
  const isNamed = dayTest(rule);
  const times = timesOfDay(rule);
  const positions = new Set(rule.setPositions);
  return (period) => {
    const found: number[] = [];
    const end = begin(period + 1);
    for (let day = begin(period); day < end; day += DAY_MS) {
      if (isNamed(day)) found.push(...times.map((time) => day + time));
    }
    return positions.size
      ? found.filter((_, at) => positions.has(at + 1) || positions.has(at - found.length))
      : found;
  };
}

/** The occurrences from one instant to another, both included, in their order. */
export function* occurrencesWithin(
  rule: Recurrence,
  from: number,
  to: number,
): Generator<number, void> {
  const last = Math.min(to, rule.until, END_OF_TIME);
  // Also false for an invalid date, which no occurrence would ever pass.
  if (!(from <= last)) return;

  const periods = periodsOf(rule);
  const read = periodReader(rule, periods);
  const first = periods.indexOf(rule.start);
  // Only a rule that counts its occurrences must be walked from its start.
  const skipped =
    rule.count === Infinity && from > rule.start
      ? Math.floor((periods.indexOf(from) - first) / rule.interval)
      : 0;

  let left = rule.count;
  let silent = 0;
  let period = first + skipped * rule.interval;
  for (; silent < periods.cycle && periods.begin(period) <= last; period += rule.interval) {
    const found = read(period);
    silent = found.length ? 0 : silent + 1;
    for (const at of found) {
      if (at < rule.start) continue;
      if (at > last || left === 0) return;
      left -= 1;
      if (at >= from) yield at;
    }
  }
}

/** The last occurrence at or before an instant, or null. */
export function lastOccurrence(rule: Recurrence, at: number): number | null {
  const end = Math.min(at, rule.until);
  // Looks back further and further, unless the series must be walked from its start anyway.
  for (let span = rule.count === Infinity ? 366 * DAY_MS : Infinity; ; span *= 2) {
    const from = Math.max(rule.start, end - span);
    let last: number | null = null;
    for (const occurrence of occurrencesWithin(rule, from, end)) last = occurrence;
    if (last !== null) return last;
    if (!(from > rule.start)) return null;
  }
}

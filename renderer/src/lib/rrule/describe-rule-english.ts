/*
 * Builds an English sentence from a parsed rule by joining up to four parts in a fixed order: the
 * rhythm, the days, the times and the end. Each helper returns an empty string, or an empty list,
 * for what the rule does not say, and `describeRRuleState` filters these out before joining.
 */
import {
  ascending,
  type FreqOption,
  type RRuleState,
  WEEKDAY_LABELS,
} from '@shared/rrule/rule-state';
import { twoDigits } from '@shared/text/clock-text';
import { formatCalendarDate } from '../format/dates';

/**
 * The summary that the companion apps write, in the same English words. What people see here is in
 * their own language and comes from `describeRRuleStateI18n`.
 */

const UNITS: Readonly<Record<FreqOption, string>> = {
  daily: 'day',
  weekly: 'week',
  monthly: 'month',
  yearly: 'year',
};
const MONTHS = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ');
const ORDINALS: Readonly<Record<number, string>> = {
  1: '1st',
  2: '2nd',
  3: '3rd',
  4: '4th',
  [-1]: 'last',
};

/** 12:05 AM */
export function formatTime(hour: number, minute: number): string {
  // Hours 0 and 12 both leave the remainder 0 and are shown as 12; 13:05 becomes "1:05 PM".
  return `${hour % 12 || 12}:${twoDigits(minute)} ${hour < 12 ? 'AM' : 'PM'}`;
}

const list = (before: string, names: readonly string[]): string =>
  names.length ? `${before} ${names.join(', ')}` : '';

function describeDays({
  freq,
  byWeekday,
  byDayEntries,
  byMonth,
  byMonthDay,
}: RRuleState): string[] {
  const monthDays = list(
    byMonthDay.length > 1 ? 'on days' : 'on day',
    ascending(byMonthDay).map(String),
  );
  if (freq === 'weekly') {
    return [
      list(
        'on',
        ascending(byWeekday).map((day) => WEEKDAY_LABELS[day]?.long ?? '?'),
      ),
    ];
  }
  if (freq === 'monthly') {
    // An entry without an ordinal is dropped. One outside the table keeps its number, so 5 becomes
    // "5." and -1 becomes "last".
    const nth = byDayEntries.flatMap(({ weekday, ordinal }) =>
      ordinal
        ? `${ORDINALS[ordinal] ?? `${ordinal}.`} ${WEEKDAY_LABELS[weekday]?.long ?? '?'}`
        : [],
    );
    // Named weekdays win: days of the month appear only when no entry has an ordinal.
    return [list('on', nth) || monthDays];
  }
  if (freq === 'yearly') {
    return [
      list(
        'in',
        byMonth.map((month) => MONTHS[month - 1] ?? `M${month}`),
      ),
      monthDays,
    ];
  }
  // A daily rule gets no days, even if it lists weekdays.
  return [];
}

function describeTimes({ byHour, byMinute }: RRuleState): string {
  // Every hour is paired with every minute: hours 8 and 20 with minutes 0 and 30 give four times.
  // Without hours there is no time at all, whatever the minutes.
  const minutes = byMinute.length ? byMinute : [0];
  return list(
    'at',
    byHour.flatMap((hour) => minutes.map((minute) => formatTime(hour, minute))),
  );
}

function describeEnd({ endType, until, count }: RRuleState): string {
  if (endType === 'until' && until) return `until ${formatCalendarDate(until, until)}`;
  if (endType === 'count' && count) return count === 1 ? 'once' : `${count} times`;
  return '';
}

export function describeRRuleState(state: RRuleState): string {
  const unit = UNITS[state.freq];
  // Interval 2 with a daily rule and a count of 5 reads "Every 2 days 5 times".
  const every = state.interval > 1 ? `Every ${state.interval} ${unit}s` : `Every ${unit}`;
  return [every, ...describeDays(state), describeTimes(state), describeEnd(state)]
    .filter(Boolean)
    .join(' ');
}

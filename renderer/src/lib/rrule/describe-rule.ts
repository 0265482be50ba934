import { dtstartFromDay, occurrenceWeekday } from '@shared/rrule/nominal-day';
import {
  ascending,
  type FreqOption,
  type RRuleState,
  WEEKDAY_SLUGS,
} from '@shared/rrule/rule-state';
import { isReadableRule, parseRRuleString } from '@shared/rrule/rule-text';
import { parseSpecificDates } from '@shared/supplements/schedule';
import { joinFacts } from '@shared/text/join-facts';
import type { TFunction } from 'i18next';
import { formatCalendarDate } from '../format/dates';

export type RRuleT = TFunction;

/** The day that a rule counts from, if it is known. */
type FirstDay = string | Date | null | undefined;

/** The first and the last day of the plan or habit that a rule belongs to. */
export type PlanDays = [first?: FirstDay, last?: string | null];

/** Every month has it. */
const LAST_COMMON_DAY = 28;

const FREQ_EVERY_KEY = {
  daily: 'rrule.desc.everyDay',
  weekly: 'rrule.desc.everyWeek',
  monthly: 'rrule.desc.everyMonth',
  yearly: 'rrule.desc.everyYear',
} as const satisfies Record<FreqOption, string>;

/** Which weekday of a month the editor offers: the first to the fourth, and the last. */
export const ORDINAL_VALUES = [1, 2, 3, 4, -1] as const;
export const MONTH_NUMBERS = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12] as const;

const weekdayName = (t: RRuleT, form: 'habits.weekdayShort' | 'rrule.weekdayLong', day: number) => {
  const slug = WEEKDAY_SLUGS[day];
  return slug ? t(`${form}.${slug}`) : '?';
};

const ordinalName = (t: RRuleT, ordinal: number): string => {
  const named = ORDINAL_VALUES.find((value) => value === ordinal);
  return named ? t(`rrule.ordinal.${named}`) : `${ordinal}.`;
};

const monthName = (t: RRuleT, month: number): string => {
  const named = MONTH_NUMBERS.find((value) => value === month);
  return named ? t(`rrule.monthShort.${named}`) : `M${month}`;
};

/** A weekly rule that names no weekday falls on that of its beginning. */
function describeWeekdays(state: RRuleState, t: RRuleT, firstDay: FirstDay): string {
  const isOpen = state.freq === 'weekly' && state.byDayEntries.length === 0;
  // "The second of Monday to Friday" can't be said in a word.
  if (state.freq !== 'weekly' && state.bySetPos.length > 0) return '';
  const days =
    isOpen && firstDay ? [occurrenceWeekday(dtstartFromDay(firstDay))] : ascending(state.byWeekday);
  if (days.join() === '0,1,2,3,4') return t('rrule.desc.weekdays');
  if (days.join() === '5,6') return t('rrule.desc.weekends');
  return days.map((day) => weekdayName(t, 'habits.weekdayShort', day)).join(', ');
}

function describeMonthDays(byMonthDay: readonly number[], t: RRuleT): string {
  const counted = ascending(byMonthDay.filter((day) => day !== -1));
  const days = counted.join(', ');
  const last = counted.length < byMonthDay.length ? t('rrule.desc.lastDayOfMonth') : '';
  if (!days) return last;
  const named = counted.length === 1 ? 'dayOfMonthOne' : 'dayOfMonthMany';
  return [t(`rrule.desc.${named}`, { days }), last].filter(Boolean).join(', ');
}

function describeNthWeekdays({ byDayEntries }: RRuleState, t: RRuleT): string {
  return byDayEntries
    .flatMap(({ weekday, ordinal }) => {
      if (!ordinal) return [];
      const ord = ordinalName(t, ordinal);
      return t('rrule.desc.nth', { ord, weekday: weekdayName(t, 'rrule.weekdayLong', weekday) });
    })
    .join(', ');
}

/** A rule that names no day falls on that of its beginning, and on none in a shorter month. */
function describeDaysOfMonth(
  { byMonthDay, byDayEntries }: RRuleState,
  t: RRuleT,
  firstDay: FirstDay,
): string[] {
  const isOpen = byMonthDay.length + byDayEntries.length === 0;
  const days = isOpen && firstDay ? [dtstartFromDay(firstDay).getUTCDate()] : byMonthDay;
  const isSkipped = days.some((day) => day > LAST_COMMON_DAY);
  return [describeMonthDays(days, t), isSkipped ? t('rrule.desc.longMonths') : ''];
}

function describeDays(state: RRuleState, t: RRuleT, firstDay: FirstDay): string[] {
  const weekdays = describeWeekdays(state, t, firstDay);
  switch (state.freq) {
    case 'daily':
    case 'weekly':
      return [weekdays];
    case 'monthly': {
      const nth = describeNthWeekdays(state, t);
      return nth ? [nth] : [weekdays, ...describeDaysOfMonth(state, t, firstDay)];
    }
    case 'yearly':
      return [
        state.byMonth.map((month) => monthName(t, month)).join(', '),
        weekdays,
        describeMonthDays(state.byMonthDay, t),
      ];
  }
}

function describeEnd({ endType, until, count }: RRuleState, t: RRuleT, isBounded: boolean): string {
  if (endType === 'until' && until) {
    return t('rrule.desc.endUntil', { date: formatCalendarDate(until, until) });
  }
  if (endType === 'count' && count) {
    return count === 1
      ? t('rrule.desc.endCountOne', { count })
      : t('rrule.desc.endCountMany', { count });
  }
  // The plan says itself when it ends.
  return isBounded ? '' : t('rrule.desc.endNever');
}

/** The days on which something is due besides its rule. Those outside its plan's time never come. */
export const describeFixedDates = (
  dates: unknown,
  firstDay?: string | null,
  lastDay?: string | null,
): string =>
  [...parseSpecificDates(dates)]
    .filter((day) => day >= (firstDay ?? day) && day <= (lastDay ?? day))
    .map((day) => formatCalendarDate(day))
    .join(', ');

/** Other programs also write "each Monday" as a daily, monthly or yearly rule. */
const isWeekly = ({ interval, byWeekday, byDayEntries, ...state }: RRuleState): boolean =>
  interval <= 1 &&
  byWeekday.length > 0 &&
  byWeekday.length === byDayEntries.length &&
  [state.byMonth, state.byMonthDay, state.bySetPos].every((list) => list.length === 0);

/** The rule in one line of the interface language: "Every week Tu, Th · until 21.12.2026". */
export function describeRRuleStateI18n(state: RRuleState, t: RRuleT, ...days: PlanDays): string {
  const [firstDay, lastDay] = days;
  const { interval } = state;
  const freq = isWeekly(state) ? 'weekly' : state.freq;
  const every =
    interval <= 1
      ? t(FREQ_EVERY_KEY[freq])
      : t('rrule.desc.everyN', { count: interval, unit: t(`rrule.freqPlural.${freq}`) });
  const rhythm = [every, ...describeDays({ ...state, freq }, t, firstDay)]
    .filter(Boolean)
    .join(' ');
  return joinFacts(rhythm, describeEnd(state, t, Boolean(lastDay)));
}

export const describeRule = (text: string, t: RRuleT, ...days: PlanDays): string =>
  isReadableRule(text)
    ? describeRRuleStateI18n(parseRRuleString(text), t, ...days)
    : t('rrule.unknown');

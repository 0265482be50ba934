/** The editable form of a recurrence rule. Weekdays count from 0 = Monday throughout. */

export type FreqOption = 'daily' | 'weekly' | 'monthly' | 'yearly';
export type EndType = 'never' | 'until' | 'count';
export type MonthlyMode = 'byMonthDay' | 'byWeekday';

export const DAY_NAMES = ['MO', 'TU', 'WE', 'TH', 'FR', 'SA', 'SU'] as const;
export type DayName = (typeof DAY_NAMES)[number];

export const DAY_MAP: Readonly<Record<DayName, number>> = {
  MO: 0,
  TU: 1,
  WE: 2,
  TH: 3,
  FR: 4,
  SA: 5,
  SU: 6,
};

/** The last part of the keys that name weekdays in the catalogue. */
export const WEEKDAY_SLUGS = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'] as const;

export const WEEKDAY_LABELS = [
  { short: 'Mo', long: 'Monday' },
  { short: 'Tu', long: 'Tuesday' },
  { short: 'We', long: 'Wednesday' },
  { short: 'Th', long: 'Thursday' },
  { short: 'Fr', long: 'Friday' },
  { short: 'Sa', long: 'Saturday' },
  { short: 'Su', long: 'Sunday' },
] as const;

export const FREQ_OPTIONS: readonly { value: FreqOption; label: string }[] = [
  { value: 'daily', label: 'Daily' },
  { value: 'weekly', label: 'Weekly' },
  { value: 'monthly', label: 'Monthly' },
  { value: 'yearly', label: 'Yearly' },
];

export interface ByDayEntry {
  weekday: number;
  /** Which one of the period, counted from its end when negative; absent for every one. */
  ordinal?: number;
}

export interface RRuleState {
  freq: FreqOption;
  interval: number;
  /** The weekdays without an ordinal. */
  byWeekday: number[];
  /** Every weekday, with or without an ordinal, in the order of the text. */
  byDayEntries: ByDayEntry[];
  /** Negative days count from the month's end. */
  byMonthDay: number[];
  /** 1 is January. */
  byMonth: number[];
  bySetPos: number[];
  monthlyMode: MonthlyMode;
  byHour: number[];
  byMinute: number[];
  wkst: number | null;
  /** Only the end named here counts; the other keeps its value for when it's chosen again. */
  endType: EndType;
  /** The last day, `YYYY-MM-DD`. */
  until: string | null;
  count: number | null;
}

export const defaultRRuleState = (): RRuleState => ({
  freq: 'daily',
  interval: 1,
  byWeekday: [],
  byDayEntries: [],
  byMonthDay: [],
  byMonth: [],
  bySetPos: [],
  monthlyMode: 'byMonthDay',
  byHour: [],
  byMinute: [],
  wkst: null,
  endType: 'never',
  until: null,
  count: null,
});

/** The order in which the numbers of a rule are written and described. */
export const ascending = (numbers: readonly number[]): number[] =>
  numbers.toSorted((a, b) => a - b);

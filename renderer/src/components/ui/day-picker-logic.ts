import {
  DAY_MS,
  isReadableRule,
  nominalDayKey,
  occurrencesInMonth,
  occurrenceWeekday,
} from '@/lib/rrule/rrule-utils';

/** All days here are midnights in UTC, whatever the machine's zone. */

export type EventType = 'workout' | 'supplement' | 'meal' | 'habit';
export type EventCompletionStatus = 'pending' | 'completed' | 'skipped';

export interface DayPickerRRuleEvent {
  rrule: string | null | undefined;
  /** The day that the rule counts from. */
  dtstart: Date;
  type: EventType;
  status?: EventCompletionStatus;
}

export interface DayEventInfo {
  type: EventType;
  status: EventCompletionStatus;
}

/** By `dayCode`. */
export type MonthIndicators = ReadonlyMap<number, readonly DayEventInfo[]>;
/** What is recorded of each kind of event, by `dayCode`. */
export type EventStatusMap = ReadonlyMap<number, ReadonlyMap<EventType, EventCompletionStatus>>;

/** The day's `YYYY-MM-DD`. */
export const ymdUtc = nominalDayKey;

/** The digits of the date as one number: 20260521. */
export const dayCode = (day: Date): number =>
  day.getUTCFullYear() * 10_000 + (day.getUTCMonth() + 1) * 100 + day.getUTCDate();

export const isSameDay = (a: Date, b: Date): boolean => dayCode(a) === dayCode(b);

export const isInMonth = (day: Date, month: Date): boolean =>
  Math.floor(dayCode(day) / 100) === Math.floor(dayCode(month) / 100);

/** The first of the month that is so many months from a day's. */
export const shiftMonth = (day: Date, months: number): Date =>
  new Date(Date.UTC(day.getUTCFullYear(), day.getUTCMonth() + months));

/** The weeks that show a month, from Monday to Sunday. */
export function buildMonthRows(month: Date): Date[][] {
  const first = shiftMonth(month, 0);
  const leading = occurrenceWeekday(first);
  const days = (shiftMonth(month, 1).getTime() - first.getTime()) / DAY_MS;
  const start = first.getTime() - leading * DAY_MS;
  return Array.from({ length: Math.ceil((leading + days) / 7) }, (_, week) =>
    Array.from({ length: 7 }, (_, day) => new Date(start + (week * 7 + day) * DAY_MS)),
  );
}

export const findSelectedRow = (rows: readonly (readonly Date[])[], day: Date): number =>
  Math.max(
    0,
    rows.findIndex((row) => row.some((other) => isSameDay(other, day))),
  );

/**
 * What the days of a month show: one mark for each kind of event, of which the first event counts.
 * A habit shows only where something is recorded of it, as in the companion apps.
 */
export function buildMonthIndicators(
  events: readonly DayPickerRRuleEvent[] | null | undefined,
  month: Date,
  recorded?: EventStatusMap,
): MonthIndicators {
  const indicators = new Map<number, DayEventInfo[]>();
  for (const { rrule, dtstart, type, status } of events ?? []) {
    if (!isReadableRule(rrule)) continue;
    for (const code of new Set(occurrencesInMonth(rrule, dtstart, month).map(dayCode))) {
      const record = recorded?.get(code)?.get(type);
      const marks = indicators.get(code) ?? [];
      if ((type === 'habit' && !record) || marks.some((mark) => mark.type === type)) continue;
      indicators.set(code, [...marks, { type, status: record ?? status ?? 'pending' }]);
    }
  }
  return indicators;
}

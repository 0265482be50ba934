/** When a supplement item is due, and for how long its plan runs. */

import { isRecord, isText } from '../core/guards';
import { jsonList } from '../core/json-column';
import { dateOnly, toDayKey } from '../days/civil-day';
import { clock } from '../days/time-of-day';
import type { RowFields } from '../sdk/table-row';
import { parseSupplementRule } from './rule';
import { parsedRuleFiresOn } from './rule-days';

type Day = string | null | undefined;

export interface SupplementItemSchedule {
  readonly rruleString?: string | null;
  readonly specificDates?: unknown;
}

export interface SupplementPlanDays {
  readonly startDate?: Day;
  readonly endDate?: Day;
  readonly assignedDay?: Day;
  readonly archivedDay?: Day;
  readonly updatedDay?: Day;
  readonly status?: string | null;
  readonly deleted?: boolean;
}

/** Both days are included. */
export interface SupplementPlanSpan {
  readonly from: string;
  readonly to: string;
}

/** The day of a one-off date: a day key, or a record with a `date`. */
export const specificDay = (entry: unknown): string | null =>
  toDayKey(isRecord(entry) ? entry.date : entry);

export const parseSpecificDates = (raw: unknown): Set<string> =>
  new Set(jsonList(raw).flatMap((entry) => specificDay(entry) ?? []));

/** `HH:MM`. A time in another form stays as typed, so that its confirmation still matches it. */
export const normalizeSupplementSlotTime = (time: unknown): string =>
  clock(time) || (isText(time) ? time.trim() : '');

/** The distinct times of an item's doses. An item without times has one dose, at the empty time. */
export function doseTimes(raw: unknown): string[] {
  const times = jsonList(raw).map(normalizeSupplementSlotTime).filter(Boolean);
  return times.length ? [...new Set(times)] : [''];
}

/** Reads an item's schedule once and returns the test for a day key. */
export function supplementItemDueTest(
  item: SupplementItemSchedule,
  anchorDay: Day,
): (day: string) => boolean {
  const dates = parseSpecificDates(item.specificDates);
  const anchor = toDayKey(anchorDay);
  if (!item.rruleString?.trim()) {
    // An item without any schedule is a daily one.
    return dates.size ? (day) => dates.has(day) : (day) => day >= (anchor ?? '');
  }
  const rule = parseSupplementRule(item.rruleString);
  return (day) =>
    dates.has(day) || (rule !== null && anchor !== null && parsedRuleFiresOn(rule, anchor, day));
}

export function supplementItemFiresOn(item: SupplementItemSchedule, anchorDay: Day, day: Day) {
  const key = toDayKey(day);
  return key !== null && supplementItemDueTest(item, anchorDay)(key);
}

export const isPlanOpen = ({ status }: Pick<SupplementPlanDays, 'status'>): boolean =>
  (status ?? 'active') === 'active';

/** Neither closed nor past its last day. One that begins later counts, too. */
export const isPlanRunning = (
  plan: RowFields<'supplement_plans', 'status' | 'end_date'>,
  today: string,
): boolean => isPlanOpen(plan) && (dateOnly(plan.end_date) ?? today) >= today;

/**
 * The first and the last day on which a plan binds. One without an end runs until today, or until it was
 * closed. An end date holds whatever the status says, since the clients' phones go by it.
 */
export function supplementPlanSpan(
  plan: SupplementPlanDays,
  today: string,
): SupplementPlanSpan | null {
  if (plan.deleted) return null;
  const from = toDayKey(plan.startDate) ?? toDayKey(plan.assignedDay) ?? toDayKey(plan.updatedDay);
  const to =
    toDayKey(plan.endDate) ??
    toDayKey(plan.archivedDay) ??
    toDayKey(isPlanOpen(plan) ? today : plan.updatedDay);
  return from !== null && to !== null && from <= to ? { from, to } : null;
}

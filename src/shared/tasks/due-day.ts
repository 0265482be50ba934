/** A due date is a calendar day, not an instant: no time zone may move it. */
import { DATE_COLUMN, dateOnly, isDayKey, utcMidnight } from '../days/civil-day';
import { dayKeyInZone, type Instant, localDay, type Zone } from '../days/client-day';
import { formatAs } from '../text/format-date';

export const TASK_DATE_FILTERS = [
  'all',
  'today',
  'overdue',
  'upcoming',
  'undated',
  'unknown',
] as const;
export type TaskDateFilter = (typeof TASK_DATE_FILTERS)[number];
export type TaskDayBucket = Exclude<TaskDateFilter, 'all'>;

type StoredDate = string | null | undefined;

/** Only the timestamps of older rows depend on the zone. Null for what can't be read. */
export const taskDueDay = (value: StoredDate, timezone: Zone): string | null =>
  DATE_COLUMN.test(value ?? '') ? dateOnly(value) : dayKeyInZone(value, timezone);

const localDueDay = (value: StoredDate, timezone?: Zone): string | null =>
  DATE_COLUMN.test(value ?? '') ? dateOnly(value) : localDay(value, timezone);

/** Without a zone on this machine's calendar. A task due today is not overdue. */
export function isTaskDateOverdue(dueDate: StoredDate, now: Instant, timezone?: Zone): boolean {
  const day = localDueDay(dueDate, timezone);
  return day !== null && day < (localDay(now, timezone) ?? day);
}

/** The UTC midnight of a task's day, to place it on a timeline. */
export function parseTaskDate(value: StoredDate): Date | null {
  const day = localDueDay(value);
  return day === null ? null : utcMidnight(day);
}

/** Looks at the date alone: a finished task can be in `overdue`, too. */
export function taskDayBucket(dueDate: StoredDate, today: string, timezone: Zone): TaskDayBucket {
  if (!dueDate) return 'undated';
  const day = taskDueDay(dueDate, timezone);
  if (day === null) return 'unknown';
  if (day === today) return 'today';
  return day < today ? 'overdue' : 'upcoming';
}

export function formatTaskDueDay(value: StoredDate, locale: string, timezone: Zone): string | null {
  const day = taskDueDay(value, timezone);
  return day === null ? null : formatAs('dayShortMonth', locale)(day);
}

/** The value to store for a chosen day. Throws for a day that the calendar doesn't have. */
export function taskDueDate(day: StoredDate): string | undefined {
  if (!day) return undefined;
  if (!isDayKey(day)) throw new Error('INVALID_TASK_DATE');
  return day;
}

/*
 * Turns the statuses, priorities, weekdays and file sizes of tasks into what the screen shows:
 * badge variants, CSS colour variables, choices with translated labels, and short texts. The
 * records keyed by TaskStatus must name each status, so a new one fails the type check until it
 * has a look.
 */
import {
  TASK_PRIORITIES,
  TASK_STATUSES,
  type TaskPriority,
  type TaskStatus,
} from '@shared/tasks/vocabulary';
import { formatAs } from '@shared/text/format-date';
import type { TFunction } from 'i18next';
import type { BadgeVariant } from '@/components/ui/badge';
import { formatNumber } from '@/lib/format';

export const STATUS_BADGE_VARIANT: Record<TaskStatus, BadgeVariant> = {
  todo: 'default',
  in_progress: 'info',
  review: 'warning',
  blocked: 'danger',
  done: 'success',
  cancelled: 'secondary',
};

const PRIORITY_ROLE = {
  low: 'foreground-subtle',
  medium: 'info',
  high: 'warning',
  critical: 'danger',
};

/**
 * A task without a priority gets the colour of a low one.
 */
export const getPriorityColor = (priority: TaskPriority | null): string =>
  `var(--color-${PRIORITY_ROLE[priority ?? 'low']})`;

const STATUS_ROLE: Record<TaskStatus, string> = {
  todo: 'foreground-subtle',
  in_progress: 'info',
  review: 'warning',
  blocked: 'danger',
  done: 'success',
  cancelled: 'edge',
};

export const getStatusColor = (status: TaskStatus): string => `var(--color-${STATUS_ROLE[status]})`;

/** Day 1 is Monday, as January 2024 began. */
export const weekdayName = (day: number, locale: string): string =>
  formatAs('weekday', locale)(new Date(2024, 0, day));

export const statusOptions = (t: TFunction) =>
  TASK_STATUSES.map((value) => ({ value, label: t(`tasks.status.${value}`) }));

/** `none` labels the empty choice. */
export const priorityOptions = (t: TFunction, none: string) => [
  { value: '', label: none },
  ...TASK_PRIORITIES.map((value) => ({ value, label: t(`tasks.priority.${value}`) })),
];

export function formatFileSize(bytes: unknown): string {
  // Written as a negation so that NaN is caught too, along with zero and negative sizes.
  if (typeof bytes !== 'number' || !(bytes > 0)) return '0 KB';
  if (bytes < 1024) return `${bytes} B`;
  // Kilobytes are rounded to whole numbers: 1536 bytes read '2 KB', and one byte less than a
  // megabyte still reads '1024 KB'.
  return bytes < 1024 ** 2
    ? `${Math.round(bytes / 1024)} KB`
    : `${formatNumber(bytes / 1024 ** 2, 1)} MB`;
}

/*
 * Prepares tasks for a timeline. Rows become items with parsed dates, the ids they depend on and a
 * progress figure taken from the status; bars and week labels are then computed from dates and the
 * visible window.
 */
import { groupBy } from '@shared/core/group-by';
import { DAY_MS } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';
import { parseTaskDate } from '@shared/tasks/due-day';
import { toTaskListItem } from '@shared/tasks/task-list';
import { formatDayShortMonth, NO_VALUE, NOMINAL_TZ } from '@/lib/format';

export const DEFAULT_DAYS_VISIBLE = 30;
export const ZOOM_STEPS = [7, 14, DEFAULT_DAYS_VISIBLE, 60, 90];

const PROGRESS = { todo: 0, in_progress: 50, review: 50, blocked: 50, done: 100, cancelled: 0 };

export function toTimelineItems(
  rows: readonly TableRow<'tasks'>[],
  dependencies: readonly TableRow<'task_dependencies'>[],
) {
  const links = groupBy(dependencies, ({ task_id }) => task_id);
  // A link without a target id becomes an empty array, which flatMap removes, so `dependencies`
  // holds only real ids.
  return rows.map((row) => {
    const task = toTaskListItem(row);
    return {
      ...task,
      startDate: parseTaskDate(row.start_date),
      endDate: parseTaskDate(row.due_date),
      description: row.description,
      dependencies: links.get(row.id)?.flatMap((link) => link.depends_on_task_id || []) ?? [],
      progressPercent: PROGRESS[task.status],
    };
  });
}
export type TimelineItem = ReturnType<typeof toTimelineItems>[number];

const MIN_BAR_PERCENT = 2;

/** In percent of the window; null for a task without dates or outside the window. */
export function computeBarPosition(
  start: Date | null,
  end: Date | null,
  viewStart: Date,
  daysVisible: number,
) {
  // A single date serves as both start and end.
  const [from, to] = [start ?? end, end ?? start];
  if (!from || !to) return null;
  const percent = (date: Date) =>
    ((date.getTime() - viewStart.getTime()) / (daysVisible * DAY_MS)) * 100;
  const left = Math.max(0, percent(from));
  const right = Math.min(100, percent(to));
  // In a window of 10 days, a task with only a date on day 5 gets left 50 and width 0, raised to 2
  // so that it can be seen. The test for the window uses the clamped edges: a start at or past the
  // end gives left of at least 100.
  return right < 0 || left >= 100 ? null : { left, width: Math.max(MIN_BAR_PERCENT, right - left) };
}

/**
 * A part of a week gets a label as well: 30 days give five, at days 0, 7, 14, 21 and 28.
 */
export const getWeekLabels = (start: Date, daysVisible: number): string[] =>
  Array.from({ length: Math.ceil(daysVisible / 7) }, (_, week) =>
    formatDayShortMonth(start.getTime() + week * 7 * DAY_MS, NO_VALUE, NOMINAL_TZ),
  );

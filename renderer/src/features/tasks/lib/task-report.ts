import { groupBy } from '@shared/core/group-by';
import { DAY_MS, daysBetween, eachDay } from '@shared/days/civil-day';
import { localDay } from '@shared/days/client-day';
import type { TaskListItem } from '@shared/tasks/task-list';
import { wholePercent } from './task-models';

type Tasks = readonly TaskListItem[];

export const RANGE_DAYS = { '7d': 7, '30d': 30, '90d': 90, all: Number.POSITIVE_INFINITY };
export type DateRange = keyof typeof RANGE_DAYS;

export function filterTasksByDateRange(tasks: Tasks, range: DateRange, now: number): Tasks {
  if (range === 'all') return tasks;
  const cutoff = now - RANGE_DAYS[range] * DAY_MS;
  return tasks.filter(({ createdAt, completedAt }) =>
    [createdAt, completedAt].some((at) => at && Date.parse(at) >= cutoff),
  );
}

export function computeReportSummary(tasks: Tasks) {
  const done = tasks.filter(({ status }) => status === 'done');
  const spans = done
    .map(({ createdAt, completedAt }) => Date.parse(completedAt ?? '') - Date.parse(createdAt))
    .filter(Number.isFinite);
  return {
    totalTasks: tasks.length,
    completedTasks: done.length,
    overdueTasks: tasks.filter(({ isOverdue }) => isOverdue).length,
    completionRate: wholePercent(done.length, tasks.length),
    avgCompletionDays:
      spans.length === 0 ? null : spans.reduce((a, b) => a + b) / spans.length / DAY_MS,
  };
}

/** One point a day. Cancelled tasks are no work that remains. */
export function computeBurndownData(tasks: Tasks, start: string, end: string) {
  const counted = tasks.filter(({ status }) => status !== 'cancelled');
  const completed = groupBy(
    counted.filter(({ status }) => status === 'done'),
    ({ completedAt }) => {
      const day = localDay(completedAt) ?? start;
      return day < start ? start : day;
    },
  );
  let remaining = counted.length;
  return eachDay(start, end).map((date, index, { length }) => {
    remaining -= completed.get(date)?.length ?? 0;
    return { date, remaining, ideal: counted.length * (1 - index / Math.max(1, length - 1)) };
  });
}

/** By day for up to a month, else by week. */
export function computeTrendData(tasks: Tasks, start: string, end: string) {
  const days = eachDay(start, end);
  const step = days.length > 31 ? 7 : 1;
  const stepOf = (at: string | null) => {
    const day = localDay(at);
    return day && Math.floor(daysBetween(start, day) / step);
  };
  const created = groupBy(tasks, ({ createdAt }) => stepOf(createdAt));
  const completed = groupBy(tasks, ({ completedAt }) => stepOf(completedAt));
  return days
    .filter((_, index) => index % step === 0)
    .map((date, index) => ({
      date,
      created: created.get(index)?.length ?? 0,
      completedTasks: completed.get(index)?.length ?? 0,
    }));
}

/*
 * Turns task rows into the figures of a report: totals, breakdowns by status and priority,
 * burndown, trend, and numbers per staff member and generator. toReportTasks first joins the rows
 * with their assignments; computeTaskReport then narrows that list to a date range and passes it,
 * or a wider list with the open tasks added, to the compute functions. The current time and the
 * current day come in as arguments. The exported result types are derived from the functions, so a
 * changed return value changes them too.
 */
import { countEach } from '@shared/core/count-each';
import { groupBy } from '@shared/core/group-by';
import { mean } from '@shared/core/numbers';
import {
  addDays,
  DAY_MS,
  daysBetween,
  eachDay,
  earlierDay,
  laterDay,
} from '@shared/days/civil-day';
import { localDay, type Zone } from '@shared/days/client-day';
import type { TableRow } from '@shared/sdk/table-row';
import { type TaskListItem, toTaskListItem } from '@shared/tasks/task-list';
import { isTaskOpen, TASK_PRIORITIES, TASK_STATUSES } from '@shared/tasks/vocabulary';
import type { TaskGeneratorListItem } from './generator-model';
import type { StaffMember } from './staff-roster';
import { wholePercent } from './task-models';

type Tasks = readonly (TaskListItem & { readonly generatorId: string | null })[];

/**
 * The infinite length of `all` stays out of date arithmetic: both places that read a length test
 * for `all` first.
 */
export const RANGE_DAYS = { '7d': 7, '30d': 30, '90d': 90, all: Number.POSITIVE_INFINITY };
export type DateRange = keyof typeof RANGE_DAYS;

export function toReportTasks(
  rows: readonly TableRow<'tasks'>[],
  assignments: readonly TableRow<'task_assignments'>[],
): Tasks {
  const byTask = groupBy(assignments, ({ task_id }) => task_id);
  return rows.map((row) =>
    Object.assign(toTaskListItem(row, byTask.get(row.id)), {
      generatorId: row.generator_id ?? null,
    }),
  );
}

/**
 * Keeps a task that was created or completed at or after the cutoff, which is counted back from
 * the very moment `now` and not from midnight. With `7d`, a task created 20 days ago and completed
 * 2 days ago stays, while one created 20 days ago and still open goes. An unreadable date compares
 * as false.
 */
export function filterTasksByDateRange(tasks: Tasks, range: DateRange, now: number): Tasks {
  if (range === 'all') return tasks;
  const cutoff = now - RANGE_DAYS[range] * DAY_MS;
  return tasks.filter(({ createdAt, completedAt }) =>
    [createdAt, completedAt].some((at) => at && Date.parse(at) >= cutoff),
  );
}

const doneOf = (tasks: Tasks) => tasks.filter(({ status }) => status === 'done');
const countOverdue = (tasks: Tasks) => tasks.filter(({ isOverdue }) => isOverdue).length;

export function computeReportSummary(tasks: Tasks) {
  const done = doneOf(tasks);
  // A duration that is not finite, as from an unreadable date, is dropped here because a single
  // NaN would turn the whole average into NaN. Its task still counts in completedTasks.
  const days = done
    .map(
      ({ createdAt, completedAt }) =>
        (Date.parse(completedAt ?? '') - Date.parse(createdAt)) / DAY_MS,
    )
    .filter(Number.isFinite);
  return {
    totalTasks: tasks.length,
    completedTasks: done.length,
    overdueTasks: countOverdue(tasks),
    completionRate: wholePercent(done.length, tasks.length),
    avgCompletionDays: mean(days),
  };
}

const share = (count: number, { length }: Tasks) => ({
  count,
  percent: wholePercent(count, length),
});

export function computeStatusBreakdown(tasks: Tasks) {
  const counts = countEach(tasks.map(({ status }) => status));
  // Walks the vocabulary and not the counts, so a status without tasks still gets its entry with
  // 0, and the order is fixed.
  return TASK_STATUSES.map((status) => ({ status, ...share(counts.get(status) ?? 0, tasks) }));
}

export function computePriorityBreakdown(tasks: Tasks) {
  const counts = countEach(tasks.map(({ priority }) => priority));
  // The reversal yields a copy, which leaves the shared list as it is. The null at the end
  // collects tasks without a priority.
  return [...TASK_PRIORITIES.toReversed(), null].map((priority) => ({
    priority,
    ...share(counts.get(priority) ?? 0, tasks),
  }));
}

/** One point a day. Cancelled tasks are not work that remains. */
export function computeBurndownData(tasks: Tasks, start: string, end: string, zone?: Zone) {
  const total = tasks.filter(({ status }) => status !== 'cancelled').length;
  // A completion before the period, or one whose day is unknown, is booked on the first day, so
  // the line starts with that work already taken off. A completion after `end` matches no point
  // and is not subtracted.
  const completed = countEach(
    doneOf(tasks).map(({ completedAt }) => laterDay(localDay(completedAt, zone) ?? start, start)),
  );
  let remaining = total;
  // `remaining` carries over from one day to the next, so the days must be walked in ascending
  // order. The ideal line falls evenly: with a total of 10 over 11 days, index 5 gives 10 * (1 - 5
  // / 10) = 5 and the last day gives 0. For a single day the divisor is held at 1, which avoids 0
  // / 0 and leaves ideal at the total.
  return eachDay(start, end).map((date, index, { length }) => {
    remaining -= completed.get(date) ?? 0;
    return { date, remaining, ideal: total * (1 - index / Math.max(1, length - 1)) };
  });
}
export type BurndownDataPoint = ReturnType<typeof computeBurndownData>[number];

/** By day for up to 30 days, else by week. */
export function computeTrendData(tasks: Tasks, start: string, end: string, zone: Zone) {
  const step = daysBetween(start, end) > 30 ? 7 : 1;
  const days = eachDay(start, end);
  // Maps each day to the number of its step: by week, days 0 to 6 give 0 and days 7 to 13 give 1.
  // A day outside the period gives undefined, a key that is counted but not read below. So a task
  // created before the period and completed within it shows up only as completed.
  const steps = new Map<string | null, number>(
    days.map((day, index) => [day, Math.floor(index / step)]),
  );
  const stepOf = (at: string | null) => steps.get(localDay(at, zone));
  const created = countEach(tasks.map(({ createdAt }) => stepOf(createdAt)));
  const completed = countEach(doneOf(tasks).map(({ completedAt }) => stepOf(completedAt)));
  // The filter keeps the first day of each step, after which the new index equals the step number
  // used as key in the counts. The last week may hold fewer than seven days.
  return days
    .filter((_, index) => index % step === 0)
    .map((date, index) => ({
      date,
      created: created.get(index) ?? 0,
      completed: completed.get(index) ?? 0,
    }));
}
export type TrendDataPoint = ReturnType<typeof computeTrendData>[number];

/** Members with tasks, the busiest first. What is overdue counts from any time: `all`. */
export const computeStaffMetrics = (
  tasks: Tasks,
  roster: readonly StaffMember[],
  all: Tasks = tasks,
) =>
  roster
    .map(({ id, displayName, avatarUrl }) => {
      // A task with several owners counts in full for each of them, so the members' numbers can
      // add up to more than the number of tasks.
      const isOwn = ({ ownerIds }: Tasks[number]) => ownerIds.includes(id);
      const own = tasks.filter(isOwn);
      const completed = doneOf(own).length;
      return {
        userId: id,
        displayName,
        avatarUrl,
        assigned: own.length,
        completed,
        overdue: countOverdue(all.filter(isOwn)),
        completionRate: wholePercent(completed, own.length),
      };
    })
    .filter(({ assigned, overdue }) => assigned + overdue > 0)
    .sort((a, b) => b.assigned - a.assigned);
export type StaffTaskMetric = ReturnType<typeof computeStaffMetrics>[number];

export function computeGeneratorMetrics(
  tasks: Tasks,
  generators: readonly TaskGeneratorListItem[],
) {
  const byGenerator = groupBy(tasks, ({ generatorId }) => generatorId);
  // Starts from the generators, so one without tasks in the period is listed with 0, and tasks
  // without a generator are left out.
  return generators.map(({ id, name, isActive }) => {
    const own = byGenerator.get(id) ?? [];
    const tasksCompleted = doneOf(own).length;
    const completionRate = wholePercent(tasksCompleted, own.length);
    return { id, name, isActive, tasksGenerated: own.length, tasksCompleted, completionRate };
  });
}
export type GeneratorMetric = ReturnType<typeof computeGeneratorMetrics>[number];

interface ReportSources {
  readonly tasks: Tasks;
  readonly roster: readonly StaffMember[];
  readonly generators: readonly TaskGeneratorListItem[];
}

export function computeTaskReport(
  sources: ReportSources,
  range: DateRange,
  { today, timezone }: { readonly today: string; readonly timezone: Zone },
  now: number,
) {
  const tasks = filterTasksByDateRange(sources.tasks, range, now);
  // The longer a task is neglected, the less may it drop out of what is left to do.
  const inPeriod = new Set(tasks);
  // The tasks of the period plus those still open from before it. The Set compares by identity,
  // which works because the range filter passes on the same objects.
  const workload = sources.tasks.filter((task) => inPeriod.has(task) || isTaskOpen(task.status));
  // For `all`, the earliest creation day, and never later than today; a creation day that is
  // unknown leaves the earlier result as it was.
  const start =
    range === 'all'
      ? tasks.reduce(
          (first, { createdAt }) => earlierDay(first, localDay(createdAt, timezone) ?? first),
          today,
        )
      : addDays(today, -RANGE_DAYS[range]);
  // Overdue counts and the burndown use the workload, the rest uses the period. With `7d`, an
  // overdue task from 100 days ago is thus in overdueTasks but not in totalTasks. The workload's
  // count must come after the spread to replace the one from the summary.
  return {
    summary: { ...computeReportSummary(tasks), overdueTasks: countOverdue(workload) },
    statuses: computeStatusBreakdown(tasks),
    priorities: computePriorityBreakdown(tasks),
    burndown: workload.length > 0 ? computeBurndownData(workload, start, today, timezone) : [],
    trend: tasks.length > 0 ? computeTrendData(tasks, start, today, timezone) : [],
    staff: computeStaffMetrics(tasks, sources.roster, workload),
    generators: computeGeneratorMetrics(tasks, sources.generators),
  };
}
export type TaskReport = ReturnType<typeof computeTaskReport>;

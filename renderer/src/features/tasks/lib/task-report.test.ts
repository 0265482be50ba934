/*
 * Checks the task report on four small tasks around a fixed 15 March 2024. The helper `report`
 * builds the sources, with assignments, two people and one generator, and computes the report for
 * a range; today, the zone and the present moment are passed in, so the numbers do not move with
 * the clock.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { expect, it } from 'vitest';
import { toTaskGeneratorListItem } from './generator-model';
import { computeTaskReport, type DateRange, toReportTasks } from './task-report';

/**
 * Month 2 is March. Noon keeps the UTC day the same on machines less than 12 hours away from UTC.
 */
const march = (day: number) => new Date(2024, 2, day, 12).toISOString();

const ROWS: TableRow<'tasks'>[] = [
  { id: 'old', created_at: march(1), due_date: '2024-03-02', priority: 'urgent' },
  { id: 'done', created_at: march(1), status: 'done', completed_at: march(11), generator_id: 'g' },
  { id: 'late', created_at: march(12), due_date: '2024-03-13', generator_id: 'g' },
  { id: 'dropped', created_at: march(12), due_date: '2024-03-13', status: 'cancelled' },
];

/**
 * Assignments go by task id whatever rows are given: 'old' is b's, 'done' and 'late' are a's, and
 * any other id has nobody.
 */
function report(range: DateRange, rows = ROWS, timezone = 'UTC') {
  const assignments = Object.entries({ old: 'b', done: 'a', late: 'a' }).map(
    ([task_id, assignee_id]) => ({ id: task_id, task_id, assignee_id }),
  );
  const sources = {
    tasks: toReportTasks(rows, assignments),
    roster: ['a', 'b'].map((id) => ({
      id,
      displayName: id,
      email: '',
      avatarUrl: null,
      roles: [],
    })),
    generators: [toTaskGeneratorListItem({ id: 'g' })],
  };
  return computeTaskReport(
    sources,
    range,
    { today: '2024-03-15', timezone },
    Date.parse(march(15)),
  );
}

it('counts what was created or completed in the period, and all that is still open as left to do', () => {
  const { summary, burndown, trend, staff, generators } = report('7d');
  // 'old' was created before the period, so it is missing from the total of 3 but still counts as
  // overdue.
  expect(summary).toMatchObject({ totalTasks: 3, completedTasks: 1, overdueTasks: 2 });
  // From 1 to 11 March. The tolerance of half a day absorbs a clock change in the machine's zone.
  expect(summary.avgCompletionDays).toBeCloseTo(10, 0);
  // One entry for each day from 8 to 15 March. 'old', 'done' and 'late' are counted from the
  // start, even before 'late' exists, and 'done' drops out on the 11th.
  expect(burndown.map(({ remaining }) => remaining)).toEqual([3, 3, 3, 2, 2, 2, 2, 2]);
  expect([burndown[0]?.ideal, burndown.at(-1)?.ideal]).toEqual([3, 0]);
  expect(trend.map(({ created }) => created)).toEqual([0, 0, 0, 0, 2, 0, 0, 0]);
  expect(staff).toMatchObject([
    { userId: 'a', assigned: 2, completed: 1, overdue: 1, completionRate: 50 },
    { userId: 'b', assigned: 0, overdue: 1 },
  ]);
  expect(generators).toMatchObject([{ tasksGenerated: 2, tasksCompleted: 1 }]);
});

it('starts "all" at the oldest task, and counts urgent as critical', () => {
  const { burndown, priorities } = report('all');
  expect(burndown[0]).toMatchObject({ date: '2024-03-01', remaining: 3 });
  expect(priorities).toContainEqual({ priority: 'critical', count: 1, percent: 25 });
});

it('steps by week beyond 30 days, and has no average without a basis', () => {
  // 30 days back with both ends make 31 daily points; 90 days back make 91 days, which are 13
  // weeks.
  expect([report('30d').trend.length, report('90d').trend.length]).toEqual([31, 13]);
  expect(report('7d', []).summary).toMatchObject({ avgCompletionDays: null, completionRate: 0 });
});

it("counts a task that names nobody as its author's", () => {
  const row = { created_at: march(12), creator_id: 'a' };
  const { staff } = report('7d', [
    { id: 'own', ...row },
    { id: 'old', ...row },
    { id: 'generated', ...row, is_automated: true },
  ]);
  // 'own' goes to its creator a, 'old' to its assignee b, and the automated task to neither.
  expect(staff).toMatchObject([
    { userId: 'a', assigned: 1 },
    { userId: 'b', assigned: 1 },
  ]);
});

it("counts a task on its user's day, wherever the machine is", () => {
  // Already 12:30 on 14 March in Auckland, which is 13 hours ahead of UTC then.
  const created_at = '2024-03-13T23:30:00Z';
  const row = { id: 'late', created_at, status: 'done', completed_at: created_at } as const;
  const { trend, burndown } = report('all', [row], 'Pacific/Auckland');
  expect(trend.map(({ date }) => date)).toEqual(['2024-03-14', '2024-03-15']);
  expect([trend[0]?.completed, burndown[0]?.remaining]).toEqual([1, 0]);
});

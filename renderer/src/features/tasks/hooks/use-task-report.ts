/*
 * Computes the task report for a date range from the company's tasks, assignments, generators and
 * staff. Tasks are joined with their assignments and marked overdue first, then their owner ids
 * select the roster, and computeTaskReport takes it all together.
 */
import { useMemo } from 'react';
import { computeTaskReport, type DateRange, toReportTasks } from '../lib/task-report';
import { useCompanyRows } from './use-company-rows';
import { useStaffRoster } from './use-staff-roster';
import { useTaskCalendarDay } from './use-task-calendar-day';
import { useTaskGenerators } from './use-task-generators';
import { useOverdueMarks } from './use-tasks';

export function useTaskReport(range: DateRange) {
  const rows = useCompanyRows('tasks');
  const assignments = useCompanyRows('taskAssignments');
  const { generators, ...generatorQuery } = useTaskGenerators();
  const { today, timezone } = useTaskCalendarDay();
  const marked = useOverdueMarks();
  const tasks = useMemo(
    () => rows.data && assignments.data && toReportTasks(rows.data, assignments.data).map(marked),
    [rows.data, assignments.data, marked],
  );
  const owners = useMemo(() => tasks?.flatMap(({ ownerIds }) => ownerIds), [tasks]);
  const roster = useStaffRoster(owners);
  // Stays undefined until both tasks and generators are there. The clock is read inside the memo,
  // so a render with unchanged inputs keeps the former report and its moment.
  const data = useMemo(
    () =>
      tasks && generatorQuery.hasData
        ? computeTaskReport({ tasks, roster, generators }, range, { today, timezone }, Date.now())
        : undefined,
    [tasks, generatorQuery.hasData, roster, generators, range, today, timezone],
  );
  // The first of these with an error supplies the one that is returned, and refetch starts all
  // three at once.
  const queries = [rows, assignments, generatorQuery];
  return {
    data,
    error: queries.find(({ error }) => error)?.error ?? null,
    isFetching: queries.some(({ isFetching }) => isFetching),
    refetch: () => Promise.all(queries.map(({ refetch }) => refetch())),
  };
}

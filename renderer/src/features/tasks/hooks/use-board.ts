/*
 * Builds the columns from three sources: the loaded tasks, the moves still being written and the
 * filter for the day. The moves are laid over the tasks before grouping, so a card changes column
 * without the loaded list being touched.
 */
import { type TaskDateFilter, taskDayBucket } from '@shared/tasks/due-day';
import type { TaskStatus } from '@shared/tasks/vocabulary';
import { useMemo } from 'react';
import type { TaskBoardFilterCriteria } from '../lib/board-filters';
import { groupTasksByStatus } from '../lib/task-models';
import { usePendingWrites } from './use-pending-writes';
import { useTaskCalendarDay } from './use-task-calendar-day';
import { useQuickStatusUpdate } from './use-task-writes';
import { useTasks } from './use-tasks';

/** The board's columns. A moved card shows in its new column until the write settles. */
export function useBoard(criteria: TaskBoardFilterCriteria, day: TaskDateFilter) {
  const list = useTasks(criteria);
  const { today, timezone } = useTaskCalendarDay();
  const setStatus = useQuickStatusUpdate();
  const [moves, run] = usePendingWrites<{ id: string; status: TaskStatus }>();
  const { statuses } = criteria;

  const columns = useMemo(() => {
    // If a card has two moves pending, the later entry in `moves` wins, as a map keeps the last
    // value for a key.
    const moved = new Map(moves.map(({ id, status }) => [id, status]));
    const grouped = groupTasksByStatus(
      list.tasks
        .map((task) =>
          moved.has(task.id) ? { ...task, status: moved.get(task.id) ?? task.status } : task,
        )
        .filter(
          (task) =>
            // By its date alone, what was finished long ago would still be late.
            (day !== 'overdue' || task.isOverdue) &&
            (day === 'all' || taskDayBucket(task.dueDate, today, timezone) === day),
        ),
    );
    return grouped.map((column) => {
      const isLeftOut = statuses.length > 0 && !statuses.includes(column.status);
      return { ...column, isLeftOut, tasks: isLeftOut ? [] : column.tasks };
    });
  }, [list.tasks, moves, statuses, day, today, timezone]);

  // The pending move and its write are handed over together, so that the one can end with the
  // other.
  const move = (id: string, status: TaskStatus) => run({ id, status }, () => setStatus(id, status));
  return { list, columns, move };
}

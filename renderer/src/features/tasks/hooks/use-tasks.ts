import { taskDayBucket } from '@shared/tasks/due-day';
import type { TaskListItem, TaskListQuery } from '@shared/tasks/task-list';
import { isTaskOpen } from '@shared/tasks/vocabulary';
import { queryOptions, useQueryClient } from '@tanstack/react-query';
import { useCallback, useMemo } from 'react';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { isSameReader } from '@/hooks/use-paged-read';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { combineReads } from '@/lib/query/read-state';
import { useQuery } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { toCommentItem, toTaskDetail } from '../lib/task-models';
import { useRowsWhere } from './use-company-rows';
import { useTaskCalendarDay } from './use-task-calendar-day';

const NO_TASKS: readonly TaskListItem[] = [];

/** Marks what is overdue on its reader's calendar, which may differ from that of a travelling machine. */
export function useOverdueMarks() {
  const { today, timezone } = useTaskCalendarDay();
  return useCallback(
    <Task extends TaskListItem>(task: Task): Task => {
      const isPast = taskDayBucket(task.dueDate, today, timezone) === 'overdue';
      return { ...task, isOverdue: isPast && isTaskOpen(task.status) };
    },
    [today, timezone],
  );
}

/** The whole list, filtered and counted by the main process. */
export function useTasks({ search, status, priority, assigneeId, epicId }: TaskListQuery = {}) {
  // Empty filters are dropped, so that equal filter sets share one request.
  const query = {
    search: search || undefined,
    status: status || undefined,
    priority: priority || undefined,
    assigneeId: assigneeId || undefined,
    epicId: epicId || null,
  };
  const marked = useOverdueMarks();
  const key = queryKeys.tasks.listModel(useActorScope(), query);
  const { data, isLoading, isFetching, isPlaceholderData, error, refetch } = useIpcQuery(
    key,
    () => ipc.tasks.getListModel(query),
    // The cards stay while somebody types into the search.
    { placeholderData: (list, former) => (isSameReader(former?.queryKey, key) ? list : undefined) },
  );
  // A cancelled query has no result: the former one would pass for it.
  const list = isPlaceholderData && !isFetching ? undefined : data;
  const tasks = useMemo(() => list?.tasks.map(marked) ?? NO_TASKS, [list, marked]);
  return {
    tasks,
    hasData: list !== undefined,
    isLoading,
    error,
    refetch,
  };
}

export const taskDetailOptions = (taskId: string, scope: string) =>
  queryOptions({
    queryKey: [...queryKeys.tasks.detail(taskId), scope],
    async queryFn() {
      const row = unwrap(await ipc.entity('tasks').get(taskId));
      if (row && row.company_id !== useAuthStore.getState().companyId)
        throw new Error('TASK_CONTEXT_CHANGED');
      return row ?? null;
    },
  });

/** `detail` is null once the task is known to be gone, and undefined until it has been read. */
export function useTaskDetail(taskId: string) {
  const task = useQuery(taskDetailOptions(taskId, useActorScope()));
  const assigned = useRowsWhere('taskAssignments', 'task_id', taskId, 'assigned_at', 'DESC');
  const assignments = assigned.data ?? [];
  // Together with its assignees: the staff picker begins with those that it is given first.
  const row = assigned.isLoading ? undefined : task.data;
  const marked = useOverdueMarks();
  return {
    detail: row && marked(toTaskDetail(row, assignments)),
    assignments,
    ...combineReads(task, assigned),
  };
}

/** Starts loading a task before its screen mounts. */
export function useSeedTaskDetail() {
  const cache = useQueryClient();
  const scope = useActorScope();
  return ({ id }: { readonly id: string }) =>
    void cache.prefetchQuery(taskDetailOptions(id, scope));
}

export function useTaskComments(taskId: string) {
  const { data = [], isLoading, error, refetch } = useRowsWhere('taskComments', 'task_id', taskId);
  return { comments: data.map(toCommentItem), isLoading, error, refetch };
}

export function useTaskDependencyGraph(taskId: string) {
  const outgoing = useRowsWhere('taskDependencies', 'task_id', taskId);
  const incoming = useRowsWhere('taskDependencies', 'depends_on_task_id', taskId);
  return {
    outgoing: outgoing.data ?? [],
    incoming: incoming.data ?? [],
    ...combineReads(outgoing, incoming),
  };
}

export function useTaskAttachments(taskId: string) {
  const files = useRowsWhere('taskAttachments', 'task_id', taskId, 'uploaded_at', 'DESC');
  return { attachments: files.data ?? [], ...combineReads(files) };
}

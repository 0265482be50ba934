import { isOneOf } from '@shared/core/guards';
import type { TableRow } from '@shared/sdk/table-row';
import { taskDueDate } from '@shared/tasks/due-day';
import { TASK_SCOPES, type TaskStatus } from '@shared/tasks/vocabulary';
import { type QueryKey, useQueryClient } from '@tanstack/react-query';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import { ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { trackUsage, yesNo } from '@/lib/usage/reporting';
import { useAuthStore } from '@/stores/auth-store';
import { type TaskFormData, taskFormSchema } from '../lib/task-forms';

export const taskScopeUsage = (scope: unknown) => (isOneOf(TASK_SCOPES, scope) ? scope : undefined);

const completion = (status: TaskStatus) => ({
  status,
  completed_at: status === 'done' ? new Date().toISOString() : null,
});

/** Runs a write for the account that saw the screen, then refreshes the task queries and `keys`. */
function useTaskWrite(...keys: QueryKey[]) {
  const cache = useQueryClient();
  const scope = useActorScope();
  return async <Result>(write: (userId: string) => Promise<Result>) => {
    const { userId, companyId } = useAuthStore.getState();
    if (!userId || !companyId || currentActorScope() !== scope)
      throw new Error('TASK_CONTEXT_CHANGED');
    const result = await write(userId);
    if (currentActorScope() === scope) await refreshReads(cache, [queryKeys.tasks.all(), ...keys]);
    return result;
  };
}

export function useCreateTask() {
  const write = useTaskWrite(queryKeys.tasks.assignments());
  return (form: TaskFormData, clientId?: string) =>
    write(async (userId) => {
      const data = taskFormSchema.parse(form);
      const row = unwrap(
        await ipc.entity('tasks').create({
          ...data,
          ...completion(data.status),
          priority: data.priority ?? 'medium',
          due_date: taskDueDate(data.due_date),
          creator_id: userId,
          is_automated: false,
          ...(clientId && { client_id: clientId }),
        }),
      );
      trackUsage('task_created', {
        recurring: 'no',
        scope: data.task_scope,
        for_client: yesNo(Boolean(clientId)),
      });
      return row;
    });
}

/** A failed lookup must not block the write; it only costs the usage event. */
const isStoredUnfinished = (id: string): Promise<boolean> =>
  ipc
    .entity('tasks')
    .get(id)
    .then(unwrap)
    .then(
      (row) => Boolean(row && row.status !== 'done'),
      () => false,
    );

export function useUpdateTask() {
  const write = useTaskWrite();
  return (id: string, changes: Partial<TableRow<'tasks'>>) =>
    write(async () => {
      const completes = changes.status === 'done' && (await isStoredUnfinished(id));
      const row = unwrap(await ipc.entity('tasks').update(id, changes));
      if (completes) trackUsage('task_completed', { scope: taskScopeUsage(row?.task_scope) });
      return row;
    });
}

export function useQuickStatusUpdate() {
  const update = useUpdateTask();
  return (id: string, status: TaskStatus) => update(id, completion(status));
}

export function useDeleteTask() {
  const write = useTaskWrite();
  return (id: string) => write(() => ipc.entity('tasks').delete(id).then(unwrap));
}

export function useCreateComment() {
  const write = useTaskWrite(queryKeys.tasks.comments());
  return (taskId: string, content: string, mentionedUserIds: string[] = []) =>
    write((userId) =>
      ipc
        .entity('taskComments')
        .create({
          task_id: taskId,
          content,
          author_id: userId,
          mentioned_user_ids: mentionedUserIds,
          is_edited: false,
        })
        .then(unwrap),
    );
}

export function useDeleteComment() {
  const write = useTaskWrite(queryKeys.tasks.comments());
  return (id: string) => write(() => ipc.entity('taskComments').delete(id).then(unwrap));
}

export function useAssignTask() {
  const write = useTaskWrite(queryKeys.tasks.assignments());
  return (taskId: string, assigneeId: string) =>
    write(() =>
      ipc
        .entity('taskAssignments')
        .create({ task_id: taskId, assignee_id: assigneeId, assigned_at: new Date().toISOString() })
        .then(unwrap),
    );
}

export function useUnassignTask() {
  const write = useTaskWrite(queryKeys.tasks.assignments());
  return (id: string) => write(() => ipc.entity('taskAssignments').delete(id).then(unwrap));
}

/*
 * Writes tasks, their comments and their assignments, and reports the creation and completion of
 * tasks as usage. Status changes made by creation or by the quick update go through one helper,
 * which keeps the completion time in step with the status. Usage is reported only after the write
 * has succeeded.
 */
import { isOneOf } from '@shared/core/guards';
import type { TableRow } from '@shared/sdk/table-row';
import { taskDueDate } from '@shared/tasks/due-day';
import { TASK_SCOPES, type TaskStatus } from '@shared/tasks/vocabulary';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import { useEntityWrites } from '@/hooks/use-entity';
import { ipc, unwrap } from '@/lib/ipc';
import { trackUsage, yesNo } from '@/lib/usage/reporting';
import { useAuthStore } from '@/stores/auth-store';
import { type TaskFormData, taskFormSchema } from '../lib/task-forms';

/**
 * Gives undefined for a value outside TASK_SCOPES, so no unknown text enters the usage data.
 */
export const taskScopeUsage = (scope: unknown) => (isOneOf(TASK_SCOPES, scope) ? scope : undefined);

/**
 * Status and time are written as a pair: "done" stamps the present moment, and any other status
 * writes null, so a reopened task loses its old completion time.
 */
const completion = (status: TaskStatus) => ({
  status,
  completed_at: status === 'done' ? new Date().toISOString() : null,
});

export function useCreateTask() {
  const { create } = useEntityWrites('tasks');
  const scope = useActorScope();
  return async (form: TaskFormData, clientId?: string) => {
    // The store is read at the call, but `scope` dates from the render. If they no longer agree,
    // the form was filled in under another scope, and saving it would file the task in the wrong
    // place.
    const { userId, companyId } = useAuthStore.getState();
    if (!userId || !companyId || currentActorScope() !== scope)
      throw new Error('TASK_CONTEXT_CHANGED');
    // An invalid form throws here, before anything is written.
    const data = taskFormSchema.parse(form);
    const row = await create({
      ...data,
      ...completion(data.status),
      priority: data.priority ?? 'medium',
      due_date: taskDueDate(data.due_date),
      creator_id: userId,
      is_automated: false,
      ...(clientId && { client_id: clientId }),
    });
    trackUsage('task_created', {
      recurring: 'no',
      scope: data.task_scope,
      for_client: yesNo(Boolean(clientId)),
    });
    return row;
  };
}

/** The write neither waits for it, so that the last choice stays, nor fails with it. */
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
  const { update } = useEntityWrites('tasks');
  type Changes = Partial<TableRow<'tasks'>>;
  return async (id: string, changes: Changes, lost?: Changes) => {
    // Sent ahead of the update, to learn the status from before it. A task that is done already
    // gives false, so saving "done" twice isn't meant to count twice. For other changes nothing is
    // read.
    const completes = changes.status === 'done' && isStoredUnfinished(id);
    const row = await update(id, changes, lost);
    if (await completes) trackUsage('task_completed', { scope: taskScopeUsage(row?.task_scope) });
    return row;
  };
}

export function useQuickStatusUpdate() {
  const update = useUpdateTask();
  // Passing through completion clears or sets completed_at along with the status.
  return (id: string, status: TaskStatus) => update(id, completion(status));
}

export const useDeleteTask = () => useEntityWrites('tasks').remove;

export function useCreateComment() {
  const author_id = useAuthStore(({ userId }) => userId);
  const { create } = useEntityWrites('taskComments');
  return (task_id: string, content: string, mentioned_user_ids: string[] = []) =>
    create({ task_id, content, author_id, mentioned_user_ids, is_edited: false });
}

export const useDeleteComment = () => useEntityWrites('taskComments').remove;

export function useAssignTask() {
  const { create } = useEntityWrites('taskAssignments');
  return (task_id: string, assignee_id: string) =>
    create({ task_id, assignee_id, assigned_at: new Date().toISOString() });
}

export const useUnassignTask = () => useEntityWrites('taskAssignments').remove;

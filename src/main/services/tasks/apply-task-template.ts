import type { AppliedTaskTemplate } from '@shared/bridge/members/tasks';
import { fetchRecord } from '../sdk/call-endpoint';
import type { CapturedIdentity } from '../sdk/identity-guard';
import { applySyncRowsOrPull, flushFirst } from '../sync/server-commands';

const WRITTEN_TABLES = [
  'tasks',
  'task_assignments',
  'task_dependencies',
  'custom_field_values',
  'task_templates',
] as const;

/** The server creates the task, with everything that belongs to it. */
export async function applyTaskTemplate(
  account: CapturedIdentity,
  id: string,
): Promise<AppliedTaskTemplate> {
  await flushFirst(
    ['task_templates'],
    account,
    'Template changes are still syncing. Please try again.',
  );
  const task = await fetchRecord<AppliedTaskTemplate & { readonly sync_rows?: unknown }>(
    'POST /api/v2/staff/task-templates/:id/apply',
    { params: { id }, body: {} },
  );
  account.assertSame();
  await applySyncRowsOrPull(task, WRITTEN_TABLES);
  return task.sync_rows ? { id: task.id, title: task.title } : task;
}

/*
 * Applies a task template through a server route instead of the outbox and returns the id and
 * title of the new task. Queued template changes go out first, then the matching tasks already in
 * the mirror are noted, the request is sent, and the written tables are refreshed. The noting has
 * to come before the request, or the new task could pass for an old one.
 */
import type { AppliedTaskTemplate } from '@shared/bridge/members/tasks';
import { HOUR_MS } from '@shared/days/civil-day';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { fetchRecord } from '../sdk/call-endpoint';
import type { CapturedIdentity } from '../sdk/identity-guard';
import { sendOnce } from '../sdk/send-once';
import { serverNow } from '../server-clock';
import { applySyncRowsOrPull, arrivalIn, flushFirst } from '../sync/server-commands';

/**
 * Only tables named here are refreshed after the apply; rows that the response has for others are
 * not stored.
 */
const WRITTEN_TABLES = [
  'tasks',
  'task_assignments',
  'task_dependencies',
  'custom_field_values',
  'task_templates',
] as const;

type ServerTask = AppliedTaskTemplate & { readonly sync_rows?: unknown };

/** The server creates the task, with everything that belongs to it. */
export async function applyTaskTemplate(
  account: CapturedIdentity,
  id: string,
): Promise<AppliedTaskTemplate> {
  await flushFirst(['task_templates'], 'Template changes are still syncing. Please try again.');
  const template = mirrorReader.get('task_templates', id);
  const title = template?.title_template || template?.name;
  const fitting = {
    company_id: account.companyId,
    // Also of a company with many tasks, only the latest are looked through.
    created_at: { gte: new Date(serverNow() - HOUR_MS).toISOString() },
    creator_id: account.userId,
    title: title ?? null,
  };
  const arrival = arrivalIn('tasks', fitting, { mayRecur: true });
  const task = await sendOnce<ServerTask>(
    ['task template', id],
    () => fetchRecord('POST /api/v2/staff/task-templates/:id/apply', { params: { id }, body: {} }),
    async () => {
      // A task found this way has no `sync_rows`, so applySyncRowsOrPull pulls the tables instead.
      const made = await arrival();
      return made && { id: made.id, title: made.title ?? '' };
    },
  );
  await applySyncRowsOrPull(task, WRITTEN_TABLES);
  return task.sync_rows ? { id: task.id, title: task.title } : task;
}

import { textOrNull } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { MINUTE_MS } from '@shared/days/civil-day';
import type { EntityName } from '@shared/sdk/entity-channels';
import { withClient } from '@shared/text/with-client';
import { readLatestRow } from '@/lib/query/latest-row';
import { useLookupStore } from '@/stores/lookup-store';

const find = async <E extends EntityName>(entity: E, id: string | null | undefined) =>
  id ? readLatestRow(entity, id).catch(() => null) : null;

const timeOf = (stamp: unknown) => Date.parse(textOrNull(stamp) ?? '');

/** A generator assigns a task as it makes it; later, only a colleague does. */
const isHandedOver = (assignedAt: unknown, madeAt: unknown) =>
  timeOf(assignedAt) - timeOf(madeAt) > MINUTE_MS;

/** What the notice of an assignment says, and whether the task's generator wants none of its own. */
export async function readAssignedTask(taskId: string, assignedAt: unknown) {
  const task = await find('tasks', taskId);
  const generator = await find('taskGenerators', task?.generator_id);
  const template = jsonRecord(generator?.task_template);
  const client = useLookupStore.getState().getDisplayName(task?.client_id ?? '');
  return {
    name: task?.title && withClient(task.title, client),
    isQuiet:
      template.notification_on_generation === false && !isHandedOver(assignedAt, task?.created_at),
  };
}

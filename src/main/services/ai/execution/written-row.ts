import type { AiChangeStep } from '@shared/ai/records';
import { textOrNull } from '@shared/core/guards';

/** The row that a step writes, as the queues name it. */
export function writtenRow({ id, table, targetId, values }: AiChangeStep) {
  if (table === 'schedule_change')
    return { table: 'day_overrides', id: textOrNull(values.override_id) ?? id };
  return { table: table === 'message' ? 'chat_messages' : table, id: targetId ?? id };
}

import { requireAi } from '@shared/ai/ai-error';
import type { AiChangeStep } from '@shared/ai/records';
import type { UnknownRecord } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { partsOf } from '@shared/sdk/schema/references';
import { movedSchedule } from '@shared/training/moved-schedule';
import { type AiReadSession, type AiRecord, isInScope } from '../reads/read-session';
import { linkOf } from './parent-rows';

const hasFixedDays = (row: UnknownRecord) => Object.keys(movedSchedule(row, 1)).length > 0;

/**
 * What a change ends or moves beside its own record: the exception that a day already has, the habits that a
 * phase leaves behind, the parts of what is deleted or begins on another day. Nothing may be among it that came
 * since the preview, or that belongs to another contract, where the preview can't show it.
 */
export async function endedRecords(
  { operation, table, targetId, values, before }: AiChangeStep,
  reads: AiReadSession,
): Promise<AiRecord[]> {
  const isDeleted = operation === 'delete';
  const find = async (table: string, isEnded: (row: UnknownRecord) => boolean) => {
    const { rows } = await reads.table(table);
    const ended = rows.filter(isEnded).map((row) => ({ table, row }));
    requireAi(
      ended.every((record) => isInScope(record, reads.context)),
      'scope_denied',
      'Das beträfe auch Einträge aus einem anderen Vertrag. Ändern kann sie nur der Trainer selbst.',
    );
    return ended;
  };
  const partsWithin = async (whole: string, id: unknown): Promise<AiRecord[]> => {
    const found = partsOf(whole).map((part) =>
      find(part, (row) => row[linkOf(part).column] === id && (isDeleted || hasFixedDays(row))),
    );
    const parts = (await Promise.all(found)).flat();
    const within = isDeleted ? parts.map(({ table, row }) => partsWithin(table, row.id)) : [];
    return [...parts, ...(await Promise.all(within)).flat()];
  };

  if (table === 'schedule_change')
    return find(
      'day_overrides',
      (row) =>
        row.user_id === reads.context.clientId &&
        row.feature === values.feature &&
        dateOnly(row.override_date) === values.date,
    );
  if (table === 'habit_rollover')
    return find('habits', (row) => row.phase_id === values.from_phase_id && !row.archived_at);
  const isMoved = before && before.start_date !== values.start_date;
  return isDeleted || isMoved ? partsWithin(table, targetId) : [];
}

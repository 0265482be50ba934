import { requireAi } from '@shared/ai/ai-error';
import type { AiChangeStep } from '@shared/ai/records';
import type { AiDomain } from '@shared/ai/vocabulary';
import type { UnknownRecord } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { type AiReadSession, isInScope } from '../reads/read-session';
import { DELETABLE } from './lifecycle';

/**
 * What a change ends beside its own record: the exception that a day already has, the habits that a
 * phase leaves behind, the parts of what is deleted. Nothing may go too that came since the preview, or that
 * belongs to another contract, where the preview can't show it.
 */
export async function endedRecords(
  { operation, table, targetId, values }: AiChangeStep,
  reads: AiReadSession,
) {
  const find = async (
    domain: AiDomain,
    table: string,
    isEnded: (row: UnknownRecord) => boolean,
  ) => {
    const { rows } = await reads.table(table);
    const ended = rows.filter(isEnded).map((row) => ({ domain, table, row }));
    requireAi(
      ended.every((record) => isInScope(record, reads.context)),
      'scope_denied',
      'Das beträfe auch Einträge aus einem anderen Vertrag. Ändern kann sie nur der Trainer selbst.',
    );
    return ended;
  };

  if (table === 'schedule_change')
    return find(
      'schedules',
      'day_overrides',
      (row) =>
        row.user_id === reads.context.clientId &&
        row.feature === values.feature &&
        dateOnly(row.override_date) === values.date,
    );
  if (table === 'habit_rollover')
    return find(
      'habits',
      'habits',
      (row) => row.phase_id === values.from_phase_id && !row.archived_at,
    );
  if (operation !== 'delete') return [];
  const parts = (DELETABLE.get(table) ?? []).map(([domain, child, column]) =>
    find(domain, child, (row) => row[column] === targetId),
  );
  return (await Promise.all(parts)).flat();
}

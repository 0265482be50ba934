import type { AiChangeStep } from '@shared/ai/records';
import type { AiDomain } from '@shared/ai/vocabulary';
import type { UnknownRecord } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { type AiReadSession, type AiRecord, rowsOf } from '../reads/read-session';
import { DELETABLE } from './lifecycle';

interface EndedRecord extends AiRecord {
  readonly domain: AiDomain;
}

/**
 * What a change ends beside its own record: the exception that a day already has, the habits that a
 * phase leaves behind, the parts of what is deleted. Nothing that came since the preview may go too.
 */
export async function endedRecords(
  { operation, table, targetId, values }: AiChangeStep,
  reads: AiReadSession,
): Promise<EndedRecord[]> {
  const find = async (
    domain: AiDomain,
    table: string,
    isEnded: (row: UnknownRecord) => boolean,
  ): Promise<EndedRecord[]> =>
    rowsOf(await reads.dataset(domain), table)
      .filter(isEnded)
      .map((row) => ({ domain, table, row }));

  if (table === 'schedule_change')
    return find(
      'schedules',
      'day_overrides',
      (row) => row.feature === values.feature && dateOnly(row.override_date) === values.date,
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

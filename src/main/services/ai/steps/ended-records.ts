import type { AiChangeStep } from '@shared/ai/records';
import type { AiDomain } from '@shared/ai/vocabulary';
import type { UnknownRecord } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { type AiReadSession, type AiRecord, rowsOf } from '../reads/read-session';

interface EndedRecord extends AiRecord {
  readonly domain: AiDomain;
}

/**
 * What a change ends without naming it in a step: the exception that a day already has, and the
 * habits that a phase leaves behind. Whatever came since the preview must not go with them.
 */
export async function endedRecords(
  { table, values }: AiChangeStep,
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
  return [];
}

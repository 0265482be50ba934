/**
 * What is switched off, resumed or rescheduled today was due as it was until yesterday. Where a row
 * has no day for that, the edit stores one, whichever screen, tool or assistant made it.
 */
import { contractChanges } from '@shared/contracts/contract-changes';
import { dateOnly, utcMidnight } from '@shared/days/civil-day';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { habitChanges } from '@shared/habits/habit-changes';
import type { TableRow } from '@shared/sdk/table-row';
import { supplementPlanChanges } from '@shared/supplements/plan-changes';
import { surveyChanges } from '@shared/surveys/survey-changes';
import { workoutPlanChanges } from '@shared/training/workout-changes';
import type { MirrorReader } from '../../persistence/reader/mirror-reader';
import type { MirrorRow } from '../../persistence/sdk-storage';
import { clientOfContract, clientOfRow } from './row-defaults';

type ReadRow = (table: string, id: string) => MirrorRow | null;

interface Moment {
  readonly reader: MirrorReader;
  readonly now: number;
  readonly today: string;
  readonly zone: string;
}

type Keep<Row> = (stored: Row, changes: Partial<Row>, moment: Moment) => MirrorRow;

/** Stored rows have passed their table's schema, and edits name only its columns. */
const keeping =
  <T extends 'client_contracts' | 'habits' | 'supplement_plans' | 'surveys' | 'workout_plans'>(
    keep: Keep<TableRow<T>>,
  ) =>
  (stored: MirrorRow, changes: MirrorRow, moment: Moment) =>
    keep(stored as TableRow<T>, changes as Partial<TableRow<T>>, moment);

const KEEPERS: Readonly<Record<string, ReturnType<typeof keeping>>> = {
  client_contracts: keeping<'client_contracts'>((stored, changes, { now, today, reader }) => {
    const contracts = reader.rows('client_contracts', { where: { client_id: stored.client_id } });
    const at = new Date(now).toISOString();
    // It tells the day on which the contract ended, which is the client's.
    const closedAt = dateOnly(at) === today ? at : utcMidnight(today).toISOString();
    return contractChanges(stored, changes, closedAt, today, contracts);
  }),
  habits: keeping<'habits'>((stored, changes, { today, zone }) =>
    habitChanges(stored, changes, today, zone),
  ),
  supplement_plans: keeping<'supplement_plans'>((stored, changes, { now }) =>
    supplementPlanChanges(stored, changes, new Date(now).toISOString()),
  ),
  surveys: keeping<'surveys'>((stored, changes, { today, zone }) =>
    surveyChanges(stored, changes, today, zone),
  ),
  workout_plans: keeping<'workout_plans'>((stored, changes, { zone }) =>
    workoutPlanChanges(stored, changes, zone),
  ),
};

export function clientZone(row: MirrorRow, read: ReadRow): string {
  const client = clientOfRow(row) ?? clientOfContract(row.client_contract_id, read);
  const profile = client ? read('profiles', client) : null;
  return resolveClientZone(profile?.timezone, row.timezone).timezone;
}

export function keepingPast(
  table: string,
  stored: MirrorRow,
  changes: MirrorRow,
  now: number,
  reader: MirrorReader,
  read: ReadRow,
): MirrorRow {
  const keep = KEEPERS[table];
  if (!keep) return changes;
  const zone = clientZone(stored, read);
  return keep(stored, changes, { reader, now, zone, today: todayInZone(zone, now) });
}

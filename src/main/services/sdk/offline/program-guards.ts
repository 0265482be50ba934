import { isRecord } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import type { AdoptedProgram } from '@shared/programs/program-rows';
import type { MirrorRow, SdkStorageService } from '../../persistence/sdk-storage';
import { instantOf } from '../../persistence/store/instants';
import { PROGRAM_ADOPTIONS } from '../../persistence/store/queue-tables';
import { rowsHaving } from '../../persistence/store/rows-having';
import { latestStamp } from './change/stamps';

/** The store as far as these rules read it. */
export type ProgramStore = Pick<
  SdkStorageService,
  'getRawRowById' | 'getRowsSince' | 'getRowsSql' | 'hasTable'
>;

export interface AdoptionRecord {
  readonly status?: 'pending' | 'acknowledged' | 'failed';
  readonly program: AdoptedProgram;
}

/** Phases are the root; every other program row depends on the row that its column names. */
const PARENTS: Readonly<Record<string, readonly [column: string, table: string]>> = {
  workout_plans: ['phase_id', 'phases'],
  workouts: ['workout_plan_id', 'workout_plans'],
  workout_exercises: ['workout_id', 'workouts'],
};

const isProgramTable = (table: string): boolean =>
  table === 'phases' || Object.hasOwn(PARENTS, table);

/** Whether the adopted snapshot itself contains the row. */
function originalMember(record: AdoptionRecord, table: string, id: string): boolean {
  const { phases } = record.program.snapshot;
  const plans = () => phases.flatMap((phase) => phase.plans);
  const workouts = () => plans().flatMap((plan) => plan.workouts);
  const members: Readonly<Record<string, () => readonly { readonly id: string }[]>> = {
    phases: () => phases,
    workout_plans: plans,
    workouts,
    workout_exercises: () => workouts().flatMap((workout) => workout.entries),
  };
  return members[table]?.().some((member) => member.id === id) ?? false;
}

/** Also true for rows that were added under the program later. */
export function belongsToProgram(
  storage: ProgramStore,
  record: AdoptionRecord,
  table: string,
  id: string,
  value?: MirrorRow,
  seen = new Set<string>(),
): boolean {
  const identity = `${table}/${id}`;
  if (!isProgramTable(table) || seen.has(identity)) return false;
  seen.add(identity);
  if (originalMember(record, table, id)) return true;
  const link = PARENTS[table];
  if (!link) return false;
  const [column, parentTable] = link;
  const parentId = { ...storage.getRawRowById(table, id), ...value }[column];
  return (
    typeof parentId === 'string' &&
    belongsToProgram(storage, record, parentTable, parentId, undefined, seen)
  );
}

const isAdoption = (row: unknown): row is MirrorRow & AdoptionRecord =>
  isRecord(row) &&
  isRecord(row.program) &&
  isRecord(row.program.snapshot) &&
  Array.isArray(row.program.snapshot.phases);

/** The statuses of an adoption that the server has not confirmed. */
export const UNCONFIRMED = ['pending', 'failed'] as const;

export type PendingProgramGuard = (
  table: string,
  id: string,
  value?: MirrorRow,
) => AdoptionRecord | undefined;

/** Finds the adoption, not yet confirmed by the server, that a row belongs to. */
export function createPendingProgramGuard(storage: ProgramStore): PendingProgramGuard {
  let pending: AdoptionRecord[] | null = null;
  return (table, id, value) => {
    if (!isProgramTable(table)) return undefined;
    pending ??= rowsHaving(storage, PROGRAM_ADOPTIONS, 'status', UNCONFIRMED).filter(isAdoption);
    return pending.find((record) => belongsToProgram(storage, record, table, id, value));
  };
}

/**
 * The stamp of an edit. The server has created an adopted program's rows with its own time, and
 * an edit must come after it even when the clock here runs behind.
 */
export function programMutationTimestamp(
  storage: ProgramStore,
  table: string,
  id: string,
  row: MirrorRow,
  now: number,
): string {
  // Confirmed ones bear the time of their creation. Only the latest can be ahead of this clock.
  const since = new Date(now - DAY_MS).toISOString();
  const floors = isProgramTable(table)
    ? storage
        .getRowsSince(PROGRAM_ADOPTIONS, since)
        .filter(isAdoption)
        .filter(
          (record) =>
            record.status === 'acknowledged' && belongsToProgram(storage, record, table, id, row),
        )
        .flatMap(({ program }) => [instantOf(program.created_at), instantOf(row.updated_at)])
    : [];
  return latestStamp(now, ...floors.map((floor) => floor + 1));
}

import { isRecord } from '@shared/core/guards';
import type { MirrorRow } from '../../persistence/sdk-storage';
import { instantOf } from '../../persistence/store/instants';
import { PROGRAM_ADOPTIONS } from '../../persistence/store/queue-tables';
import { latestStamp } from './stamps';

/** The store as far as these rules read it. */
export interface ProgramStore {
  getRows(table: string): MirrorRow[];
  getRawRowById(table: string, id: string): MirrorRow | null;
}

export interface ProgramEntry {
  readonly id: string;
  readonly exercise_id: string | null;
  readonly kind: unknown;
  readonly activity_type: unknown;
  readonly order_index: number;
  readonly prescription: unknown;
  readonly notes: string | null;
}

export interface ProgramWorkout {
  readonly id: string;
  readonly name: string;
  readonly day_index: number | null;
  readonly order_in_day: number | null;
  readonly specific_dates: unknown;
  readonly notes: string | null;
  readonly entries: readonly ProgramEntry[];
}

export interface ProgramPlan {
  readonly id: string;
  readonly name: string;
  readonly start_date: string | null;
  readonly end_date: string | null;
  readonly workouts: readonly ProgramWorkout[];
}

export interface ProgramPhase {
  readonly id: string;
  readonly name: string;
  readonly start_date: string | null;
  readonly end_date: string | null;
  readonly plans: readonly ProgramPlan[];
}

/** A catalogue program as it was adopted into a client's contract. */
export interface AdoptedProgram {
  readonly id: string;
  readonly user_id: string;
  readonly company_id: string;
  readonly client_contract_id: string;
  readonly created_by: string;
  readonly created_at: string;
  readonly snapshot: { readonly phases: readonly ProgramPhase[] };
}

export interface AdoptionRecord {
  readonly status?: 'pending' | 'acknowledged' | 'failed';
  readonly program: AdoptedProgram;
}

/** Phases are the root; every other program row hangs on the row that its column names. */
const PARENTS: Readonly<Record<string, readonly [column: string, table: string]>> = {
  workout_plans: ['phase_id', 'phases'],
  workouts: ['workout_plan_id', 'workout_plans'],
  workout_exercises: ['workout_id', 'workouts'],
};

const isProgramTable = (table: string): boolean =>
  table === 'phases' || Object.hasOwn(PARENTS, table);

type ProgramRows = Readonly<
  Record<'phases' | 'workout_plans' | 'workouts' | 'workout_exercises', MirrorRow[]>
>;

/** The rows that stand for an adopted program in the mirror until the server sends its own. */
export function materializeProgramRows(program: AdoptedProgram): ProgramRows {
  const { created_at, created_by, client_contract_id } = program;
  const common = {
    user_id: program.user_id,
    company_id: program.company_id,
    created_at,
    updated_at: created_at,
    deleted_at: null,
  };
  const rows: ProgramRows = { phases: [], workout_plans: [], workouts: [], workout_exercises: [] };
  for (const { plans, ...phase } of program.snapshot.phases) {
    rows.phases.push({
      ...pick(phase, 'id', 'name', 'start_date', 'end_date'),
      ...common,
      intent: 'other',
      notes: null,
      color_hint: null,
      target_outcomes: {},
      created_by,
      is_template: false,
    });
    for (const { workouts, ...plan } of plans) {
      rows.workout_plans.push({
        ...pick(plan, 'id', 'name', 'start_date', 'end_date'),
        ...common,
        phase_id: phase.id,
        client_contract_id,
        created_by,
        published_at: created_at,
        version_no: 1,
        is_template: false,
        template_id: null,
        description: null,
        notes: null,
        archived_at: null,
      });
      for (const { entries, ...workout } of workouts) {
        rows.workouts.push({
          ...pick(workout, 'id', 'name', 'day_index', 'order_in_day', 'specific_dates', 'notes'),
          ...common,
          workout_plan_id: plan.id,
          rrule: null,
          scheduled_time: null,
        });
        for (const entry of entries) {
          rows.workout_exercises.push({
            ...pick(
              entry,
              'id',
              'exercise_id',
              'kind',
              'activity_type',
              'order_index',
              'prescription',
              'notes',
            ),
            ...common,
            workout_id: workout.id,
            created_by,
            equipment_variant_id: null,
            display_name: null,
          });
        }
      }
    }
  }
  return rows;
}

const pick = <T extends object, K extends keyof T>(from: T, ...keys: readonly K[]): Pick<T, K> =>
  Object.fromEntries(keys.map((key) => [key, from[key]])) as Pick<T, K>;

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

const adoptions = (storage: ProgramStore): AdoptionRecord[] =>
  storage.getRows(PROGRAM_ADOPTIONS).filter(isAdoption);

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
    pending ??= adoptions(storage).filter(({ status }) => status !== 'acknowledged');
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
  const floors = isProgramTable(table)
    ? adoptions(storage)
        .filter(
          (record) =>
            record.status === 'acknowledged' && belongsToProgram(storage, record, table, id, row),
        )
        .flatMap(({ program }) => [instantOf(program.created_at), instantOf(row.updated_at)])
    : [];
  return latestStamp(now, ...floors.map((floor) => floor + 1));
}

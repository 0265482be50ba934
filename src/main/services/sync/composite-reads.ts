import { type MirrorRow, sdkStorage } from '../persistence/sdk-storage';

/** Live rows whose field holds one of the values, in the order in which they were stored. */
function rowsWhere(table: string, field: string, values: readonly unknown[]): MirrorRow[] {
  if (values.length === 0 || !sdkStorage.hasTable(table)) return [];
  const column = field === 'id' ? 'id' : `json_extract(data, '$.${field}')`;
  return sdkStorage.getRowsSql(
    table,
    `SELECT data FROM ${table} WHERE deleted_at IS NULL
      AND ${column} IN (SELECT value FROM json_each(?)) ORDER BY _rowid_`,
    [JSON.stringify(values)],
  );
}

const valuesOf = (rows: readonly MirrorRow[], field: string): unknown[] => [
  ...new Set(rows.map((row) => row[field]).filter(Boolean)),
];

/** A company's people: staff belong to it by a role, clients by their contract. */
export function getCompanyProfiles(companyId: string): MirrorRow[] {
  const staff = rowsWhere('user_company_roles', 'company_id', [companyId]);
  const contracts = rowsWhere('client_contracts', 'company_id', [companyId]);
  const people = [...valuesOf(staff, 'user_id'), ...valuesOf(contracts, 'client_id')];
  return rowsWhere('profiles', 'id', people);
}

/** The contracts that a trainer is assigned to. */
export function getTrainerClients(trainerId: string): MirrorRow[] {
  const assignments = rowsWhere('client_trainer_assignments', 'trainer_id', [trainerId]);
  return rowsWhere('client_contracts', 'id', valuesOf(assignments, 'client_contract_id'));
}

export interface CompleteWorkoutSession {
  readonly session: MirrorRow | null;
  readonly exercises: readonly {
    readonly exercise: MirrorRow;
    readonly sets: readonly MirrorRow[];
  }[];
}

export function getWorkoutSessionComplete(sessionId: string): CompleteWorkoutSession {
  const session = sdkStorage.getRowById('workout_sessions', sessionId);
  if (!session) return { session: null, exercises: [] };
  const exercises = rowsWhere('workout_session_exercises', 'workout_session_id', [sessionId]);
  const link = 'workout_session_exercise_id';
  const sets = rowsWhere('workout_session_sets', link, valuesOf(exercises, 'id'));
  return {
    session,
    exercises: exercises.map((exercise) => ({
      exercise,
      sets: sets.filter((set) => set[link] === exercise.id),
    })),
  };
}

/*
 * Answers questions that span several tables by reading ids from a linking table first and then
 * the rows that carry those ids. The results are assembled here in memory, so callers get whole
 * profiles, contracts or a nested session.
 */
import { isText } from '@shared/core/guards';
import { present } from '@shared/core/present';
import type { TableRow } from '@shared/sdk/table-row';
import { mirrorReader } from '../persistence/reader/mirror-reader';

/** A company's people: staff belong to it by a role, clients by their contract. */
function ofCompany(companyId: string) {
  const where = { company_id: companyId };
  const staff = mirrorReader.columns('user_company_roles', ['user_id'], { where });
  const clients = mirrorReader.columns('client_contracts', ['client_id'], { where });
  // Someone with two roles, or with a role and a contract, is in this list twice, as nothing
  // removes duplicates. Ids that aren't text are left out before they reach the filter.
  const ids = [...staff.map((role) => role.user_id), ...clients.map((row) => row.client_id)];
  return { where: { id: { in: ids.filter(isText) } } };
}

export const getCompanyProfiles = (companyId: string): Promise<TableRow<'profiles'>[]> =>
  mirrorReader.collect('profiles', ofCompany(companyId));

/** Page by page, for whoever looks at thousands while somebody types. */
export const scanCompanyProfiles = (companyId: string) =>
  mirrorReader.scan('profiles', ofCompany(companyId));

/** The contracts that a trainer is assigned to. */
export function getTrainerClients(trainerId: string): TableRow<'client_contracts'>[] {
  // The trainer is the one condition: no status or date of the assignment is looked at.
  const contractIds = mirrorReader
    .rows('client_trainer_assignments', { where: { trainer_id: trainerId } })
    .map((assignment) => assignment.client_contract_id);
  return mirrorReader.rows('client_contracts', { where: { id: { in: present(contractIds) } } });
}

export interface CompleteWorkoutSession {
  readonly session: TableRow<'workout_sessions'> | null;
  readonly exercises: readonly {
    readonly exercise: TableRow<'workout_session_exercises'>;
    readonly sets: readonly TableRow<'workout_session_sets'>[];
  }[];
}

export function getWorkoutSessionComplete(sessionId: string): CompleteWorkoutSession {
  const session = mirrorReader.get('workout_sessions', sessionId);
  // Without the session row its exercises aren't looked up, even if some still point to this id.
  if (!session) return { session: null, exercises: [] };
  const exercises = mirrorReader.rows('workout_session_exercises', {
    where: { workout_session_id: sessionId },
  });
  // One read fetches the sets of all exercises, and the filter below deals them out in the order
  // they were read. An exercise without sets keeps an empty list.
  const sets = mirrorReader.rows('workout_session_sets', {
    where: { workout_session_exercise_id: { in: exercises.map(({ id }) => id) } },
  });
  return {
    session,
    exercises: exercises.map((exercise) => ({
      exercise,
      sets: sets.filter((set) => set.workout_session_exercise_id === exercise.id),
    })),
  };
}

/** Correcting the plan from inside a session. */

import { asRecord, isRecord, isUuid, textOrNull } from '@shared/core/guards';
import { ApiEndpoints } from '@shared/sdk/generated/endpoints';
import type {
  SessionPrescriptionTarget,
  SessionPrescriptionUpdate,
} from '@shared/training/session-commands';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { callEndpoint } from '../../sdk/call-endpoint';
import type { CapturedIdentity } from '../../sdk/identity-guard';
import { storeCommittedRows } from '../../sync/server-commands';
import { flushPlanChanges, readWorkoutWithPlan } from './plan-rows';

const MAX_SETS = 1000;

const agree = <Column extends string>(
  a: { readonly [C in Column]?: unknown },
  b: { readonly [C in Column]?: unknown },
  columns: readonly Column[],
) => columns.every((column) => (a[column] ?? null) === (b[column] ?? null));

/** Null once the link no longer holds, as after a swap to another exercise or machine. */
function readLinkedPlanEntry(sessionId: string, entryId: string, companyId: string | null) {
  const session = mirrorReader.get('workout_sessions', sessionId);
  const entry = mirrorReader.get('workout_session_exercises', entryId);
  if (!session || entry?.workout_session_id !== sessionId) return null;
  const exercise = mirrorReader.get('workout_exercises', entry.planned_exercise_id ?? '');
  const owners = readWorkoutWithPlan(exercise?.workout_id);
  if (!exercise?.updated_at || exercise.kind === 'activity' || !owners) return null;
  const holds =
    (session.company_id ?? null) === companyId &&
    !owners.plan.archived_at &&
    agree(owners.plan, session, ['company_id', 'user_id', 'client_contract_id']) &&
    agree(exercise, entry, ['exercise_id', 'equipment_variant_id']);
  return holds ? { exercise, ...owners } : null;
}

function readLoadUnit(entryId: string): string {
  const sets = mirrorReader.rows('workout_session_sets', {
    where: { workout_session_exercise_id: entryId },
    limit: MAX_SETS + 1,
  });
  if (sets.length > MAX_SETS) throw new Error('Session set scope is too large');
  const [unit = 'kg', another] = new Set(sets.map((set) => set.load_display_unit || 'kg'));
  if (another) throw new Error('Conflicting load units');
  return unit;
}

export function getSessionPrescriptionTarget(
  { companyId }: CapturedIdentity,
  sessionId: string,
  sessionExerciseId: string,
): SessionPrescriptionTarget {
  if (!isUuid(sessionId) || !isUuid(sessionExerciseId))
    throw new Error('Invalid session reference');
  const linked = readLinkedPlanEntry(sessionId, sessionExerciseId, companyId);
  if (!linked) throw new Error('No editable linked plan exercise');
  return {
    exercise: linked.exercise,
    planName: linked.plan.name ?? '',
    workoutName: linked.workout.name ?? '',
    loadDisplayUnit: readLoadUnit(sessionExerciseId),
  };
}

export async function updateSessionPrescription(
  identity: CapturedIdentity,
  update: SessionPrescriptionUpdate,
): Promise<SessionPrescriptionTarget> {
  const { prescription, expectedUpdatedAt } = update;
  await flushPlanChanges();
  const target = getSessionPrescriptionTarget(identity, update.sessionId, update.sessionExerciseId);
  const { id, updated_at } = target.exercise;
  if (target.loadDisplayUnit !== update.expectedLoadDisplayUnit) {
    throw new Error('Load unit changed. Reopen the target before saving.');
  }
  if (updated_at !== expectedUpdatedAt) {
    throw new Error('Plan exercise changed. Reopen the target before saving.');
  }
  if (!isRecord(prescription)) throw new Error('Invalid prescription');

  const committed = asRecord(
    await callEndpoint(ApiEndpoints.staffUpdateWorkoutExercise, {
      params: { id },
      body: { prescription, expected_updated_at: expectedUpdatedAt },
    }),
  );
  if (committed.id !== id || !textOrNull(committed.updated_at)) {
    throw new Error('Invalid committed plan exercise');
  }
  const exercise = { ...target.exercise, ...committed };
  await storeCommittedRows('workout_exercises', [exercise]);
  return { ...target, exercise };
}

/** Correcting the plan from inside a session. */

import { isSameJson } from '@shared/core/canonical-json';
import { asRecord, isRecord, isUuid, textOrNull } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import type {
  SessionPrescriptionTarget,
  SessionPrescriptionUpdate,
} from '@shared/training/session-commands';
import { onlyDay } from '@shared/training/workout-order';
import { clientFrame } from '../../activity/client-frame';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { callEndpoint } from '../../sdk/call-endpoint';
import type { CapturedIdentity } from '../../sdk/identity-guard';
import { storeCommittedRows } from '../../sync/server-commands';
import { nextAsked } from './next-asked';
import { clientOfPlan, flushPlanChanges, isSameExercise, readWorkoutWithPlan } from './plan-rows';

const MAX_SETS = 1000;

/** Null once the link no longer holds, as after a swap to another exercise or machine. */
function readLinkedPlanEntry(sessionId: string, entryId: string, companyId: string | null) {
  // Follows the links from session to entry, plan exercise, workout and plan, and gives up at the
  // first that is missing. An exercise without `updated_at` is refused as well, because saving
  // compares that value as the version.
  const session = mirrorReader.get('workout_sessions', sessionId);
  const entry = mirrorReader.get('workout_session_exercises', entryId);
  if (!session || entry?.workout_session_id !== sessionId) return null;
  const exercise = mirrorReader.get('workout_exercises', entry.planned_exercise_id ?? '');
  const owners = readWorkoutWithPlan(exercise?.workout_id);
  if (!exercise?.updated_at || exercise.kind === 'activity' || !owners) return null;
  // Session and plan must both belong to the identity's company, where null stands for none, and
  // the session's user must be the client who trains by the plan.
  const holds =
    [session, owners.plan].every((row) => (row.company_id ?? null) === companyId) &&
    session.user_id === clientOfPlan(owners.plan) &&
    !owners.plan.archived_at &&
    isSameExercise(exercise, entry);
  return holds ? { exercise, ...owners } : null;
}

function readLoadUnit(entryId: string): string {
  // One row beyond the limit is asked for, so that exactly 1000 sets can be told from too many.
  const sets = mirrorReader.rows('workout_session_sets', {
    where: { workout_session_exercise_id: entryId },
    limit: MAX_SETS + 1,
  });
  if (sets.length > MAX_SETS) throw new Error('Session set scope is too large');
  // A set without a unit counts as kg, and so does an entry without sets. Units of `lb` and null
  // therefore give two values and throw, while `lb` twice gives `lb`.
  const [unit = 'kg', another] = new Set(sets.map((set) => set.load_display_unit || 'kg'));
  if (another) throw new Error('Conflicting load units');
  return unit;
}

/**
 * The exercise returned is the one that the plan asks for next, which may be another row than the
 * one this session was linked to. The load unit still comes from the session's own sets.
 */
export function getSessionPrescriptionTarget(
  { companyId }: CapturedIdentity,
  sessionId: string,
  sessionExerciseId: string,
): SessionPrescriptionTarget {
  if (!isUuid(sessionId) || !isUuid(sessionExerciseId))
    throw new Error('Invalid session reference');
  const linked = readLinkedPlanEntry(sessionId, sessionExerciseId, companyId);
  if (!linked) throw new Error('No editable linked plan exercise');
  const client = clientFrame(mirrorReader, clientOfPlan(linked.plan) ?? '');
  const next = nextAsked(client, linked);
  if (!next) throw new Error('The plan does not ask for this exercise again');
  return {
    exercise: next.exercise,
    planName: next.plan.name ?? '',
    workoutName: next.workout.name ?? '',
    day: onlyDay(next.workout.specific_dates),
    loadDisplayUnit: readLoadUnit(sessionExerciseId),
  };
}

/**
 * Pending plan changes are flushed before the target is read, so that its version is current. The
 * target is worked out again instead of taken from the caller: if another exercise is next by now,
 * the checks below stop the save. The mirror is written only after the server's answer has been
 * checked.
 */
export async function updateSessionPrescription(
  identity: CapturedIdentity,
  update: SessionPrescriptionUpdate,
): Promise<SessionPrescriptionTarget> {
  const { prescription, expectedUpdatedAt } = update;
  await flushPlanChanges();
  const target = getSessionPrescriptionTarget(identity, update.sessionId, update.sessionExerciseId);
  const { id, updated_at, prescription: stored } = target.exercise;
  if (target.loadDisplayUnit !== update.expectedLoadDisplayUnit) {
    throw new Error('Load unit changed. Reopen the target before saving.');
  }
  if (!isRecord(prescription)) throw new Error('Invalid prescription');
  // Weeks of a program have the same version when they were published together.
  const { program_context: week } = prescription;
  // With weeks 2 and 3 published together, an edit begun on week 2 can meet week 3 as the target
  // with an equal `updated_at`. Only the differing `program_context` then shows it. A prescription
  // without that field is held to the version alone.
  const isOtherWeek = week && !isSameJson(week, jsonRecord(stored).program_context);
  if (updated_at !== expectedUpdatedAt || isOtherWeek) {
    throw new Error('Plan exercise changed. Reopen the target before saving.');
  }

  const committed = asRecord(
    await callEndpoint(ApiEndpoints.staffUpdateWorkoutExercise, {
      params: { id },
      body: { prescription, expected_updated_at: expectedUpdatedAt },
    }),
  );
  // The answer must be for the same row and carry a version, since the next save is compared with
  // it.
  if (committed.id !== id || !textOrNull(committed.updated_at)) {
    throw new Error('Invalid committed plan exercise');
  }
  // The answer is laid over the known row, so fields it leaves out keep their values. The caller
  // gets the new `updated_at` with it and can save again without reopening.
  const exercise = { ...target.exercise, ...committed };
  await storeCommittedRows('workout_exercises', [exercise]);
  return { ...target, exercise };
}

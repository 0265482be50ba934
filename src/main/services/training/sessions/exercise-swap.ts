/*
 * Swaps an exercise within a session and looks up alternatives for one. A swap first flushes the
 * session's pending changes, then sends the request once, then brings the mirror up to date before
 * it returns. If the swap's log row has arrived in the mirror, that row can serve as the result in
 * place of a response. Failures of both routes carry their status in the message.
 */
import { asRecord, isRecord, isText, textOrNull } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import type { ExerciseAlternative } from '@shared/exercises/catalog-requests';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import type { SessionSwapResult } from '@shared/training/session-commands';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { callEndpoint } from '../../sdk/call-endpoint';
import { ContractsApiError } from '../../sdk/contracts-api-error';
import { sendOnce } from '../../sdk/send-once';
import { applySyncRowsOrPull, arrivalIn, flushFirst } from '../../sync/server-commands';

const ALTERNATIVES_TIMEOUT_MS = 15_000;

/** The pages read the status of these two routes from the message. */
function withStatusInMessage(error: unknown): never {
  // A 409 with the message "Busy" becomes "API 409: Busy". The prefix test keeps a message from
  // getting it twice, and the same error object is thrown on, so its class and status survive.
  if (error instanceof ContractsApiError && !error.message.startsWith('API ')) {
    error.message = `API ${error.status}: ${error.message}`;
  }
  throw error;
}

/** The server splits off the completed sets, so it must first know all of them. */
export async function swapSessionExercise(
  sessionId: string,
  sessionExerciseId: string,
  newExerciseId: string,
  reason?: string,
): Promise<SessionSwapResult> {
  await flushFirst(
    ['workout_sessions', 'workout_session_exercises', 'workout_session_sets'],
    'Session changes are still syncing. Please try again.',
  );
  const ofEntry = {
    workout_session_id: sessionId,
    workout_session_exercise_id: sessionExerciseId,
  };
  // Prepared before the request goes out, but awaited only in the last callback below.
  const arrival = arrivalIn('exercise_swap_logs', { ...ofEntry, new_exercise_id: newExerciseId });
  // Sets logged meanwhile for the old exercise would count for the new one.
  const response = await sendOnce<unknown>(
    ['swap', sessionExerciseId, newExerciseId],
    () =>
      callEndpoint(ApiEndpoints.workoutSessionExerciseSwap, {
        params: { session_id: sessionId, exercise_id: sessionExerciseId },
        body: { new_exercise_id: newExerciseId, reason_note: reason?.trim() || undefined },
      }).catch(withStatusInMessage),
    async () => {
      const log = await arrival();
      if (!log) return undefined;
      // A later log for the same entry means that this swap no longer stands. After A to B at
      // 10:00 and B to C at 10:05, the 10:00 log finds one later row and isn't taken as the
      // result.
      const later = { ...ofEntry, swapped_at: { gt: log.swapped_at ?? '' } };
      const isUndone = mirrorReader.count('exercise_swap_logs', { where: later }) > 0;
      return isUndone ? undefined : { ...log, swap_log_id: log.id };
    },
  );
  await applySyncRowsOrPull(response, [
    'workout_session_exercises',
    'workout_session_sets',
    'exercise_swap_logs',
    'exercise_alternatives',
  ]);
  // The rows have been applied by now, so the caller gets only the rest.
  const { sync_rows: _applied, ...swap } = asRecord(response);
  return swap;
}

export async function fetchExerciseAlternatives(
  exerciseId: string,
  limit: number,
  gear: readonly string[],
): Promise<ExerciseAlternative[]> {
  const query = new URLSearchParams({ limit: String(limit) });
  // Appending repeats the key for each piece of gear; `set` would keep only the last. An empty
  // list adds no parameter.
  for (const key of gear) query.append('gear[]', key);
  const { alternatives } = asRecord(
    await callEndpoint(ApiEndpoints.exerciseAlternativesGet, {
      params: { id: exerciseId },
      query,
      timeoutMs: ALTERNATIVES_TIMEOUT_MS,
    }).catch(withStatusInMessage),
  );
  if (!Array.isArray(alternatives)) return [];
  return alternatives.filter(isRecord).flatMap(({ exercise_id, name, score }) => {
    // An entry without an id can't be chosen and is dropped, while one without a name or score
    // stays.
    if (!isText(exercise_id)) return [];
    return {
      exercise_id,
      name: textOrNull(name) ?? undefined,
      score: finiteOrNull(score) ?? undefined,
    };
  });
}

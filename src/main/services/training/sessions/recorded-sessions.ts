import { resolveClientZone } from '@shared/days/client-day';
import type { TableName } from '@shared/sdk/schema/tables';
import type { TableRow } from '@shared/sdk/table-row';
import { unloggedWorkouts } from '@shared/training/recorded-workouts';
import type { MirrorReader } from '../../persistence/reader/mirror-reader';
import type { Where } from '../../persistence/reader/query';

/** The recordings that may be workouts of their own. */
export const RECORDED_SESSIONS: Where<'external_workouts'> = {
  matched_entry_id: { not: null },
  matched_session_id: null,
};

/** A client's workouts of some days, which `during` gives as instants. */
export function readWorkouts(
  reader: MirrorReader,
  user_id: string,
  days: { readonly gte: string; readonly lte: string },
  during: Where<'external_workouts'>['started_at'],
) {
  // One planned for later may have been done ahead. Two queries, so that each can use its index.
  const undated = { anyOf: [{ scheduled_date: null }, { scheduled_date: { gt: days.lte } }] };
  const logged = [{ scheduled_date: days }, { ...undated, started_at: during }].flatMap((when) =>
    reader.rows('workout_sessions', { where: { user_id, ...when } }),
  );
  return { logged, recorded: readRecordedSessions(reader, user_id, during, logged) };
}

/** The client's workouts that only a watch recorded, beside the given sessions of the same time. */
function readRecordedSessions(
  reader: MirrorReader,
  userId: string,
  started_at: Where<'external_workouts'>['started_at'],
  sessions: readonly TableRow<'workout_sessions'>[],
) {
  const recordings = reader.rows('external_workouts', {
    where: { ...RECORDED_SESSIONS, user_id: userId, started_at },
  });
  if (recordings.length === 0) return [];
  // What was planned then may have been taken out of the plan since.
  const byIds = <T extends TableName>(table: T, ids: readonly (string | null | undefined)[]) =>
    reader.byIds(table, new Set(ids.flatMap((id) => id ?? [])), { includeDeleted: true });
  const entries = byIds(
    'workout_exercises',
    recordings.map(({ matched_entry_id }) => matched_entry_id),
  );
  const workouts = byIds(
    'workouts',
    [...entries.values()].map(({ workout_id }) => workout_id),
  );
  const plans = byIds(
    'workout_plans',
    [...workouts.values()].map(({ workout_plan_id }) => workout_plan_id),
  );
  const plannedOf = (entryId: string) => {
    const workout = workouts.get(entries.get(entryId)?.workout_id ?? '');
    const plan = plans.get(workout?.workout_plan_id ?? '');
    return { workout_id: workout?.id, client_contract_id: plan?.client_contract_id };
  };
  const { timezone } = resolveClientZone(reader.get('profiles', userId)?.timezone);
  return unloggedWorkouts(recordings, plannedOf, sessions, timezone);
}

import type { CalendarExercise } from '@shared/activity/calendar-facts';
import { groupBy } from '@shared/core/group-by';
import { instantMs, localDay } from '@shared/days/client-day';
import type { TableRow } from '@shared/sdk/table-row';
import { parsePrescription } from '@shared/training/prescription';
import type { Where } from '../persistence/reader/query';
import { RECORDED_SESSIONS } from '../training/sessions/recorded-sessions';
import type { ClientFrame } from './client-frame';
import { nameMap } from './name-map';

/**
 * What the workouts held that only a watch recorded. Whoever has recorded the swim, and skipped the planks after
 * it, has done a part.
 */
export function recordedExercises(
  { reader, userId: user_id, timeZone }: ClientFrame,
  sessions: readonly TableRow<'workout_sessions'>[],
  started_at: Where<'external_workouts'>['started_at'],
): ReadonlyMap<string, readonly CalendarExercise[]> {
  if (sessions.length === 0) return new Map();
  const recordings = reader.rows('external_workouts', {
    where: { ...RECORDED_SESSIONS, user_id, started_at },
  });
  const planned = reader.rows('workout_exercises', {
    where: { workout_id: { in: sessions.map(({ workout_id }) => workout_id ?? '') } },
    orderBy: { order_index: 'asc' },
    includeDeleted: true,
  });
  const entriesOf = groupBy(planned, ({ workout_id }) => workout_id);
  const exerciseName = nameMap(
    reader,
    'exercises',
    planned.map(({ exercise_id }) => exercise_id),
  );
  const exercisesOf = ({ workout_id, started_at }: (typeof sessions)[number]) => {
    const at = instantMs(started_at) ?? 0;
    const isOfDay = (recording: (typeof recordings)[number]) =>
      localDay(recording.started_at, timeZone) === localDay(started_at, timeZone);
    const recorded = new Set(
      recordings.filter(isOfDay).map(({ matched_entry_id }) => matched_entry_id),
    );
    // The workout may have been changed since.
    const wasThere = ({ created_at, deleted_at }: (typeof planned)[number]) =>
      (instantMs(created_at) ?? 0) <= at && at < (instantMs(deleted_at) ?? Infinity);
    return (entriesOf.get(workout_id) ?? []).flatMap((entry) => {
      const { id, exercise_id, activity_type, prescription } = entry;
      const isDone = recorded.has(id);
      if (!isDone && !wasThere(entry)) return [];
      const setsTotal = Math.max(1, parsePrescription(prescription).sets.length);
      const setsDone = isDone ? setsTotal : 0;
      const name = exerciseName(exercise_id);
      return { id, snapshot: { activity_type }, name, status: null, setsDone, setsTotal };
    });
  };
  return new Map(sessions.map((session) => [session.id, exercisesOf(session)]));
}

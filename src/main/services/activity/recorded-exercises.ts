/*
 * Works out, for each recorded workout, which planned exercises it covered and how many of their
 * sets count as done. Planned entries and exercise names are read once for all the workouts, then
 * picked out per workout by exercisesOf.
 */
import type { CalendarExercise } from '@shared/activity/calendar-facts';
import { groupBy } from '@shared/core/group-by';
import { instantMs } from '@shared/days/client-day';
import { parsePrescription } from '@shared/training/prescription';
import type { RecordedWorkout } from '@shared/training/recorded-workouts';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import { nameMap } from './name-map';

/**
 * What the workouts held that only a watch recorded. Whoever has recorded the swim, and skipped the
 * planks after it, has done a part.
 */
export function recordedExercises(
  reader: MirrorReader,
  recorded: readonly RecordedWorkout[],
): ReadonlyMap<string, readonly CalendarExercise[]> {
  // Deleted entries are needed too, since one removed after the workout was still part of it;
  // wasThere sorts them out later.
  const planned = reader.rows('workout_exercises', {
    where: { workout_id: { in: recorded.map(({ workout_id }) => workout_id ?? '') } },
    orderBy: { order_index: 'asc' },
    includeDeleted: true,
  });
  const entriesOf = groupBy(planned, ({ workout_id }) => workout_id);
  const exerciseName = nameMap(
    reader,
    'exercises',
    planned.map(({ exercise_id }) => exercise_id),
  );
  const exercisesOf = ({ workout_id, started_at, entryIds }: RecordedWorkout) => {
    // An entry created at 09:00 and deleted at 12:00 belongs to a workout started at 10:00, but
    // not to one started at 12:00.
    const at = instantMs(started_at) ?? 0;
    // The workout may have been changed since.
    const wasThere = ({ created_at, deleted_at }: (typeof planned)[number]) =>
      (instantMs(created_at) ?? 0) <= at && at < (instantMs(deleted_at) ?? Infinity);
    return (entriesOf.get(workout_id) ?? []).flatMap((entry) => {
      const { id, exercise_id, activity_type, prescription } = entry;
      const isDone = entryIds.includes(id);
      // A done entry is kept whatever its dates say.
      if (!isDone && !wasThere(entry)) return [];
      // At least one set, so an entry whose prescription lists none still reads as 0 of 1 or 1 of
      // 1.
      const setsTotal = Math.max(1, parsePrescription(prescription).sets.length);
      const setsDone = isDone ? setsTotal : 0;
      const name = exerciseName(exercise_id);
      return { id, snapshot: { activity_type }, name, status: null, setsDone, setsTotal };
    });
  };
  return new Map(recorded.map((workout) => [workout.id, exercisesOf(workout)]));
}

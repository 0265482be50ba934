/*
 * Supports the exercise picker: when to show suggestions, which filter to start a swap with, and
 * which exercises were trained last.
 */
import type { TableRow } from '../sdk/table-row';
import { muscleGroupOfMuscleId } from '../training/muscle-taxonomy';
import type { ExerciseFilter } from './filter';
import { filterChipKeys } from './filter-chips';
import type { ExerciseListItem } from './list-item';

/** Suggestions show until the trainer searches or filters; a swap's preselection doesn't count. */
export function showPickerHeadSections(
  query: string,
  filter: ExerciseFilter,
  baseline?: ExerciseFilter | null,
): boolean {
  if (query.trim() !== '') return false;
  const chosen = filterChipKeys(filter).join();
  // The preselection is compared as joined chip keys, so one added or removed filter hides the
  // suggestions.
  return chosen === '' || (!!baseline && chosen === filterChipKeys(baseline).join());
}

/** The filter with which the picker opens to replace an exercise: same muscle group, same gear. */
export function swapPreselection({
  muscleEngagements,
  equipmentClasses,
}: Pick<ExerciseListItem, 'muscleEngagements' | 'equipmentClasses'>): Pick<
  ExerciseFilter,
  'muscleSelection' | 'gear'
> {
  // Sorts a copy, as the input is read-only. On equal intensity the earlier muscle wins, and
  // without muscles the group becomes null.
  const [strongest] = [...muscleEngagements].sort((a, b) => b.intensity - a.intensity);
  const group = (strongest && muscleGroupOfMuscleId(strongest.muscleId)?.key) ?? null;
  return { muscleSelection: { group, muscleIds: [] }, gear: [...equipmentClasses] };
}

/** The most recently trained first. */
export function recentExerciseIds(
  sessions: readonly Pick<TableRow<'workout_sessions'>, 'id' | 'started_at'>[],
  entries: readonly Pick<
    TableRow<'workout_session_exercises'>,
    'workout_session_id' | 'exercise_id'
  >[],
  limit: number,
): string[] {
  // A missing or unreadable date becomes 0, so that session sorts last but still counts.
  const starts = new Map(
    sessions.map(({ id, started_at }) => [id, Date.parse(started_at ?? '') || 0]),
  );
  const uses = entries.flatMap(({ workout_session_id, exercise_id }) => {
    // Entries whose session isn't in `sessions` are skipped.
    const start = starts.get(workout_session_id ?? '');
    return exercise_id && start !== undefined ? { id: exercise_id, start } : [];
  });
  const ids = uses.sort((a, b) => b.start - a.start).map(({ id }) => id);
  // The set keeps the first, and so latest, use of each id. A negative limit would otherwise cut
  // from the end.
  return [...new Set(ids)].slice(0, Math.max(0, limit));
}

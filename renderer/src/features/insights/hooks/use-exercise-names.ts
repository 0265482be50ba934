import { useExerciseNameLookup } from '@/features/exercises/hooks/use-exercise-name-lookup';

interface PackRow {
  readonly exercise_id?: string;
  readonly exercise_name?: string;
}

/** Names the exercises of a pack's rows in the reader's language; the server's names are the fallback. */
export function useExerciseNames(rows: readonly PackRow[]) {
  const nameOf = useExerciseNameLookup(rows.map(({ exercise_id }) => exercise_id));
  return ({ exercise_id, exercise_name }: PackRow): string | undefined =>
    exercise_id ? nameOf(exercise_id, exercise_name) : exercise_name;
}

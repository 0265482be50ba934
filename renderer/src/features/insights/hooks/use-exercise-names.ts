import { useTranslation } from 'react-i18next';
import { useExerciseCatalogNames } from '@/features/exercises/hooks/use-exercise-catalog';

interface PackRow {
  readonly exercise_id?: string;
  readonly exercise_name?: string;
}

/** Names the exercises of a pack's rows in the reader's language; the server's names are the fallback. */
export function useExerciseNames(rows: readonly PackRow[]) {
  const { t } = useTranslation();
  const library = useExerciseCatalogNames(rows.map(({ exercise_id }) => exercise_id));
  return ({ exercise_id = '', exercise_name }: PackRow): string | undefined =>
    library.get(exercise_id) ||
    exercise_name ||
    (exercise_id && t('workouts.library.unnamedExercise')) ||
    undefined;
}

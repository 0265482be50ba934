import { useTranslation } from 'react-i18next';
import { useExerciseCatalogNames } from '@/features/exercises/hooks/use-exercise-catalog';

interface PackRow {
  readonly exercise_id?: string;
  readonly exercise_name?: string;
}

/** Names the exercises of a pack's rows. What the server has left unnamed comes from the library. */
export function useExerciseNames(rows: readonly PackRow[]) {
  const { t } = useTranslation();
  const library = useExerciseCatalogNames(
    rows.map(({ exercise_id, exercise_name }) => (exercise_name ? null : exercise_id)),
  );
  return ({ exercise_id, exercise_name }: PackRow): string | undefined =>
    exercise_name ||
    (exercise_id && (library.get(exercise_id) ?? t('workouts.library.unnamedExercise')));
}

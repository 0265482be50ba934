import { useTranslation } from 'react-i18next';
import type { ExerciseIds } from '../lib/catalog-reads';
import { useExerciseNameReads } from './use-exercise-catalog';

/** Names these exercises, deleted ones included, and never by an id. */
export function useExerciseNameLookup(
  ids: ExerciseIds,
): (id: string | null | undefined, fallback?: string) => string {
  const { t } = useTranslation();
  const { names, isLoading } = useExerciseNameReads(ids);
  return (id, fallback) =>
    names.get(id ?? '') || fallback || (isLoading ? '…' : t('workouts.library.unnamedExercise'));
}

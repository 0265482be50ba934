import { toExerciseListItem } from '@shared/exercises/list-item';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useEntityPageAdvanced } from '@/hooks/use-entity';

/**
 * Names any exercise, never by its id. It loads the whole table: where the ids are known
 * beforehand, `useExerciseCatalogNames` is cheaper.
 */
export function useExerciseNameLookup(): (
  id: string | null | undefined,
  fallback?: string,
) => string {
  const { t, i18n } = useTranslation();
  const { language } = i18n;
  const { data, isLoading } = useEntityPageAdvanced(
    'exercises',
    { limit: 200 },
    { allPages: true },
  );
  return useMemo(() => {
    const rows = new Map(data?.items.map((row) => [row.id, row]));
    return (id, fallback) => {
      if (isLoading) return fallback ?? '…';
      const row = rows.get(id ?? '');
      const name = row && exerciseDisplayName(toExerciseListItem(row), language);
      return name || fallback || t('workouts.library.unnamedExercise');
    };
  }, [data, isLoading, language, t]);
}

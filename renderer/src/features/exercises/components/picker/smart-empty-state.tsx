/*
 * Fills the picker's empty list with advice and suggested names. With filters set it advises
 * loosening them, otherwise it points to creating an exercise below.
 */
import { useTranslation } from 'react-i18next';
import { EmptyState } from '@/components/ui';
import { SearchHints, type SearchHintsProps } from '../search-hints';

export function SmartEmptyState({
  hasFilters,
  ...hints
}: SearchHintsProps & { hasFilters: boolean }) {
  const { t } = useTranslation();
  return (
    <EmptyState
      icon="dumbbell"
      title={t('workouts.picker.noExercisesFound')}
      className="py-8"
      description={t(
        hasFilters ? 'workouts.picker.tryDifferentFilters' : 'workouts.picker.createCustomBelow',
      )}
      action={<SearchHints {...hints} />}
    />
  );
}

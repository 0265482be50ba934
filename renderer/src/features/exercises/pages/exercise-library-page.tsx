/*
 * Joins the filter bar, the cards of the current result page, the detail of the selected exercise
 * and the editor into the exercise library. The filters feed the catalogue query, and its result
 * feeds the cards, the counts and the search for the selected exercise. The page itself holds two
 * pieces of state: the selected id and the open form. While a form is open, the list is hidden but
 * stays mounted, so it is still there as it was when the form closes.
 */
import type { ExerciseListItem } from '@shared/exercises/list-item';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, EmptyState, ErrorState, UIcon } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { PageNavigation } from '@/components/ui/page-navigation';
import { useAuthStore } from '@/stores/auth-store';
import { ExerciseFilterBar } from '../components/filter/exercise-filter-bar';
import { EditExercise, NewExercise } from '../components/form/exercise-editor';
import { ExerciseCards } from '../components/library/exercise-cards';
import { ExerciseDetail } from '../components/library/exercise-detail';
import { SearchHints } from '../components/search-hints';
import { useExerciseCatalogPage } from '../hooks/use-exercise-catalog';
import { useExerciseFilters } from '../hooks/use-exercise-filters';
import { useExerciseSearchReport } from '../hooks/use-exercise-search-report';
import { useMuscleMapFigure } from '../hooks/use-muscle-map-figure';
import { useSelectedExercise } from '../hooks/use-selected-exercise';

export function ExerciseLibraryPage() {
  const { t } = useTranslation();
  const figure = useMuscleMapFigure(useAuthStore((auth) => auth.userId));
  const filters = useExerciseFilters();
  const page = useExerciseCatalogPage(filters.filter);
  // Gets the query result along with the search text, and returns the function that must be called
  // with the id of a card that is opened.
  const reportOpened = useExerciseSearchReport('library', filters.filter.search, page);
  // Only the id is kept here. The exercise itself is looked up again on each render, so the detail
  // doesn't hold on to an old copy.
  const [selectedId, setSelectedId] = useState<string>();
  // Undefined means no form, "new" an empty one, and an exercise the one being edited.
  const [form, setForm] = useState<'new' | ExerciseListItem>();
  const { selected, linkedMediaId } = useSelectedExercise(page, selectedId);

  // Shared by the form for a new exercise and the one for editing. Cancelling leaves the selection
  // alone, while saving selects the saved exercise, so a new one opens in the detail at once.
  const editor = {
    onCancel: () => setForm(undefined),
    onSaved(id: string) {
      setForm(undefined);
      setSelectedId(id);
    },
  };
  // Loading and failure are ruled out first, since a total of 0 means "nothing found" only after a
  // successful answer. When it holds, the search text also becomes the suggested name of a new
  // exercise.
  const isEmpty = !page.isLoading && !page.error && page.total === 0;
  // The result is part of a translation key, and the same key with "Hint" added gives the
  // description. Both variants need both texts.
  const emptiness = filters.hasFilters ? 'noMatches' : 'noExercises';
  return (
    <>
      {form === 'new' ? (
        <NewExercise {...editor} name={isEmpty ? filters.filter.search : ''} />
      ) : (
        form && <EditExercise {...editor} exercise={form} />
      )}
      <div hidden={form !== undefined} className="flex h-full flex-col">
        <div className="px-6 py-3">
          <ExerciseFilterBar
            filters={filters}
            muscleOptions={page.muscleOptions}
            counts={page.counts}
            resultCount={page.total}
            figure={figure}
            trailing={
              <>
                <span
                  data-result-count
                  className="figures min-w-24 text-right text-foreground-muted"
                >
                  {!page.isLoading &&
                    !page.error &&
                    t('workouts.filter.resultCount', { count: page.total })}
                </span>
                <Button type="button" onClick={() => setForm('new')}>
                  <UIcon name="plus" />
                  {t('workouts.library.newExerciseTitle')}
                </Button>
              </>
            }
          />
        </div>
        <div className="flex min-h-0 flex-1 max-[1000px]:flex-col">
          <div className="flex min-h-0 min-w-0 flex-1 flex-col">
            {page.isLoading && <LoadingState />}
            {page.error && <ErrorState error={page.error} onRetry={page.refetch} />}
            {isEmpty && (
              <EmptyState
                icon="dumbbell"
                className="py-12"
                title={t(`workouts.library.${emptiness}`)}
                description={t(`workouts.library.${emptiness}Hint`)}
                action={<SearchHints hints={page.hints} onPickHint={filters.setSearch} />}
              />
            )}
            <ExerciseCards
              page={page}
              scope={JSON.stringify([filters.filter, page.paging.pageIndex])}
              selectedId={selectedId}
              onSelect={(id) => {
                // Reports the opened hit under the search that led to it, then selects it.
                reportOpened(id);
                setSelectedId(id);
              }}
            />
            <div className="px-6 py-1 empty:hidden">
              <PageNavigation paging={page.paging} />
            </div>
          </div>
          {selected && (
            <ExerciseDetail
              key={selected.id}
              exercise={selected}
              linkedMediaId={linkedMediaId}
              onEdit={() => setForm(selected)}
              onClose={() => setSelectedId(undefined)}
            />
          )}
        </div>
      </div>
    </>
  );
}

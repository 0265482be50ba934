import type { SearchSurface } from '@shared/usage/search';
import { useSearchReport } from '@/hooks/use-search-report';
import type { CatalogPageResult } from './use-exercise-catalog';

/** Reports the search behind a catalogue page; the returned function, the opened exercise. */
export function useExerciseSearchReport(
  surface: SearchSurface,
  search: string,
  page: CatalogPageResult,
) {
  const isSettled = !page.isLoading && !page.error && !page.paging.isFetching;
  const reportClick = useSearchReport(
    'exercise',
    surface,
    search,
    isSettled ? page.total : undefined,
  );
  return (exerciseId: string) => reportClick(exerciseId, page.exercises);
}

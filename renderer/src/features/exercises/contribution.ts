/*
 * Registers the two pages of the feature, each behind a dynamic import with the name of its
 * exported component.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: {
    'exercise-library': lazy(() => import('./pages/exercise-library-page'), 'ExerciseLibraryPage'),
    'activity-catalog': lazy(() => import('./pages/activity-catalog-page'), 'ActivityCatalogPage'),
  },
};

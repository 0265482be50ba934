/*
 * Registers the pages, sidebar and panel for workouts, each behind its own dynamic import. The
 * second argument of `lazy` names the export to take, so renaming a component means changing that
 * string too.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: {
    'workout-template-list': lazy(
      () => import('./pages/workout-template-list-page'),
      'WorkoutTemplateListPage',
    ),
    'workout-template': lazy(
      () => import('./pages/workout-template-editor-page'),
      'WorkoutTemplateEditorPage',
    ),
  },
  sidebars: {
    workouts: lazy(() => import('./components/workout-sidebar'), 'WorkoutSidebar'),
  },
  panels: {
    workoutPlan: lazy(
      () => import('./panels/client-workout-plan-panel'),
      'ClientWorkoutPlanPanelWrapper',
    ),
  },
};

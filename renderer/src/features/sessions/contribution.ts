/*
 * Registers the pages, the workspace editor and the panels of this feature under their keys.
 * Dynamic imports keep their code out of the initial load, and each string after an import has to
 * match the name of the export.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: {
    'workout-session': lazy(() => import('./pages/workout-session-page'), 'WorkoutSessionPage'),
    'workout-occurrence': lazy(
      () => import('./pages/workout-occurrence-editor-page'),
      'WorkoutOccurrenceEditorPage',
    ),
  },
  workspace: {
    sessionPrescription: lazy(
      () => import('./components/session-prescription-editor'),
      'SessionPrescriptionEditor',
    ),
  },
  panels: {
    workoutSessions: lazy(
      () => import('./panels/client-workout-sessions-panel'),
      'ClientWorkoutSessionsPanel',
    ),
    activities: lazy(() => import('./panels/client-activities-panel'), 'ClientActivitiesPanel'),
  },
};

/*
 * Registers the habit pages and the habits sidebar under their keys, each as a dynamic import with
 * the name of the component to take from it.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: {
    'habit-template-list': lazy(
      () => import('./pages/habit-template-list-page'),
      'HabitTemplateListPage',
    ),
    'habit-template': lazy(
      () => import('./pages/habit-template-editor-page'),
      'HabitTemplateEditorPage',
    ),
  },
  sidebars: { habits: lazy(() => import('./components/habits-sidebar'), 'HabitsSidebar') },
};

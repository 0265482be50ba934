/*
 * Maps the names of the feature's pages, settings, sidebars and workspace action to components
 * that are loaded lazily. Each import sits in a function, so building this object loads none of
 * those modules.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

/**
 * The second argument names the module's export, so renaming a component means changing it here
 * too. The custom fields page is entered twice, as a page and under settings. The template tree
 * opens its tab by the key 'task-templates'.
 */
export const contribution: Contribution = {
  pages: {
    'task-generators': lazy(() => import('./pages/task-generators-page'), 'TaskGeneratorsPage'),
    'task-reports': lazy(() => import('./pages/task-reports-page'), 'TaskReportsPage'),
    'task-timeline': lazy(() => import('./pages/task-timeline-page'), 'TaskTimelinePage'),
    'task-epics': lazy(() => import('./pages/epics-page'), 'EpicsPage'),
    'task-smart-lists': lazy(() => import('./pages/smart-lists-page'), 'SmartListsPage'),
    'task-templates': lazy(() => import('./pages/task-templates-page'), 'TaskTemplatesPage'),
    'task-custom-fields': lazy(() => import('./pages/custom-fields-page'), 'CustomFieldsPage'),
    'task-board': lazy(() => import('./pages/task-board-page'), 'TaskBoardPage'),
    'task-detail': lazy(() => import('./pages/task-detail-page'), 'TaskDetailPage'),
  },
  settings: {
    'custom-fields': lazy(() => import('./pages/custom-fields-page'), 'CustomFieldsPage'),
  },
  sidebars: {
    'task-library': lazy(() => import('./components/task-library-sidebar'), 'TaskLibrarySidebar'),
    tasks: lazy(() => import('./components/task-sidebar'), 'TaskSidebar'),
  },
  workspace: {
    taskAction: lazy(() => import('./components/client-task-action'), 'ClientTaskAction'),
  },
};

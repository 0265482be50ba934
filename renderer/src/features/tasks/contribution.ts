import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: {
    'task-board': lazy(() => import('./pages/task-board-page'), 'TaskBoardPage'),
    'task-detail': lazy(() => import('./pages/task-detail-page'), 'TaskDetailPage'),
  },
  sidebars: {
    tasks: lazy(() => import('./components/task-sidebar'), 'TaskSidebar'),
  },
  workspace: { taskAction: lazy(() => import('./components/client-task-action'), 'ClientTaskAction') },
};

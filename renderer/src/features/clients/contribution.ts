import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: {
    'client-list': lazy(() => import('./pages/client-list-page'), 'ClientListPage'),
    'client-detail': lazy(() => import('./pages/client-detail-page'), 'ClientDetailPage'),
  },
  sidebars: {
    clients: lazy(() => import('./components/client-list-sidebar'), 'ClientListSidebar'),
  },
  panels: {
    notes: lazy(() => import('./panels/client-notes-panel'), 'ClientNotesPanel'),
  },
};

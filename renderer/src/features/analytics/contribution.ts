/*
 * Registers the analytics pages, panel and sidebar under their ids; each component's module is
 * imported lazily, and the second argument names the export to take from it.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: {
    'analytics-client': lazy(() => import('./pages/client-analytics-page'), 'ClientAnalyticsPage'),
    'analytics-volume': lazy(() => import('./pages/training-volume-page'), 'TrainingVolumePage'),
  },
  panels: {
    analytics: lazy(() => import('./panels/client-analytics-panel'), 'ClientAnalyticsPanel'),
  },
  sidebars: { analytics: lazy(() => import('./components/analytics-sidebar'), 'AnalyticsSidebar') },
};

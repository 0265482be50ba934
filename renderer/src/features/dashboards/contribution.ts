/*
 * Registers the dashboards by role and the further pages by id. Each page is loaded through a
 * dynamic import, and the string beside it names the export to take, so renaming a page component
 * means changing it here too.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  dashboards: {
    owner: lazy(() => import('./pages/owner-dashboard-page'), 'OwnerDashboardPage'),
    manager: lazy(() => import('./pages/manager-dashboard-page'), 'ManagerDashboardPage'),
    trainer: lazy(() => import('./pages/trainer-dashboard-page'), 'TrainerDashboardPage'),
  },
  pages: {
    'analytics-portfolio': lazy(
      () => import('./pages/portfolio-dashboard-page'),
      'PortfolioDashboardPage',
    ),
    'goals-rollup': lazy(() => import('./pages/goals-rollup-page'), 'GoalsRollupPage'),
    'goals-timeline': lazy(() => import('./pages/goals-timeline-page'), 'GoalsTimelinePage'),
  },
};

import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  sidebars: { analytics: lazy(() => import('./components/analytics-sidebar'), 'AnalyticsSidebar') },
};

/*
 * Offers one workspace entry and one panel to the app, each imported only when its loader runs.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  workspace: {
    sleepPerformance: lazy(
      () => import('./components/client-sleep-performance-rows'),
      'ClientSleepPerformanceRows',
    ),
  },
  panels: {
    insightsPack: lazy(
      () => import('./panels/client-insights-pack-panel'),
      'ClientInsightsPackPanel',
    ),
  },
};

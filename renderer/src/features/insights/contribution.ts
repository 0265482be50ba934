import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  panels: {
    insightsPack: lazy(
      () => import('./panels/client-insights-pack-panel'),
      'ClientInsightsPackPanel',
    ),
  },
};

/*
 * Adds the cycle tracking panel to a client's workspace, loading it lazily by its export name.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  panels: {
    cycleTracking: lazy(
      () => import('./panels/client-cycle-tracking-panel'),
      'ClientCycleTrackingPanelWrapper',
    ),
  },
};

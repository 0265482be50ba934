/*
 * Offers this feature's three client panels under fixed keys, each loaded by its own dynamic
 * import and picked by export name.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  panels: {
    health: lazy(() => import('./panels/client-health-panel'), 'ClientHealthPanel'),
    progress: lazy(() => import('./panels/client-progress-panel'), 'ClientProgressPanel'),
    media: lazy(() => import('./panels/client-media-panel'), 'ClientMediaPanel'),
  },
};

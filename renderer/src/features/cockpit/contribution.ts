/*
 * Registers the cockpit workspace, whose component is loaded through a dynamic import.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  workspace: { cockpit: lazy(() => import('./components/client-cockpit'), 'ClientCockpit') },
};

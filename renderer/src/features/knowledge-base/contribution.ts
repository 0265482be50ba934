/*
 * Registers the feature's page and client panel behind dynamic imports, so that their code can
 * load on demand.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: { 'kb-browser': lazy(() => import('./pages/kb-browser-page'), 'KBBrowserPage') },
  panels: {
    knowledgeBase: lazy(
      () => import('./panels/client-kb-assignments-panel'),
      'ClientKBAssignmentsPanel',
    ),
  },
};

/*
 * Registers the pages, the sidebar and the panels of the supplements under their keys. Each is
 * given as a dynamic import, so loading this module does not load them.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

/**
 * The second argument names the module's export as a string, so a renamed export has to be renamed
 * here as well.
 */
export const contribution: Contribution = {
  pages: {
    'supplement-template-list': lazy(
      () => import('./pages/supplement-template-list-page'),
      'SupplementTemplateListPage',
    ),
    'supplement-template': lazy(
      () => import('./pages/supplement-editor-tabs'),
      'SupplementTemplateTab',
    ),
    'supplement-plan': lazy(() => import('./pages/supplement-editor-tabs'), 'SupplementPlanTab'),
  },
  sidebars: {
    supplements: lazy(() => import('./components/supplement-sidebar'), 'SupplementSidebar'),
  },
  panels: {
    supplementPlan: lazy(
      () => import('./panels/client-supplement-plan-panel'),
      'ClientSupplementPlanPanelWrapper',
    ),
    supplementHistory: lazy(
      () => import('./panels/client-supplement-history-panel'),
      'ClientSupplementHistoryPanel',
    ),
  },
};

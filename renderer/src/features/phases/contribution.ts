/*
 * Registers the template pages and the sidebar under their keys. Each is imported lazily and
 * picked by its export name, so the strings must match the exports.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: {
    'phase-template-list': lazy(
      () => import('./pages/phase-template-list-page'),
      'PhaseTemplateListPage',
    ),
    'phase-template': lazy(
      () => import('./pages/phase-template-editor-page'),
      'PhaseTemplateEditorPage',
    ),
  },
  sidebars: { phases: lazy(() => import('./components/phases-sidebar'), 'PhasesSidebar') },
};

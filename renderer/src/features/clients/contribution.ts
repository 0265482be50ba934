/*
 * Lists what the clients feature adds to the app: pages, a sidebar and workspace panels, each
 * under the key it is looked up by. Every entry is loaded through a dynamic import, so listing it
 * here doesn't load its code.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

/**
 * The second argument of lazy names the export to take from the module, so renaming a component
 * means changing its string here too. The keys are identifiers as well: the workspace asks for its
 * notes panel by the id notes, for example.
 */
export const contribution: Contribution = {
  pages: {
    'client-list': lazy(() => import('./pages/client-list-page'), 'ClientListPage'),
    'client-detail': lazy(() => import('./pages/client-detail-page'), 'ClientDetailPage'),
    'staff-substitutions': lazy(
      () => import('./pages/staff-substitutions-page'),
      'StaffSubstitutionsPage',
    ),
  },
  sidebars: {
    clients: lazy(() => import('./components/list/client-list-sidebar'), 'ClientListSidebar'),
  },
  panels: {
    status: lazy(() => import('./panels/client-status-panel'), 'ClientStatusPanel'),
    information: lazy(() => import('./panels/client-information-panel'), 'ClientInformationPanel'),
    contract: lazy(() => import('./panels/client-contract-panel'), 'ClientContractPanel'),
    filesDocuments: lazy(() => import('./panels/client-files-panel'), 'ClientFilesPanel'),
    featureSettings: lazy(
      () => import('./panels/client-feature-settings-panel'),
      'ClientFeatureSettingsPanel',
    ),
    dashboardSettings: lazy(
      () => import('./panels/client-dashboard-settings-panel'),
      'ClientDashboardSettingsPanel',
    ),
    habits: lazy(() => import('./panels/client-habits-panel'), 'ClientHabitsPanel'),
    phases: lazy(() => import('./panels/client-phases-panel'), 'ClientPhasesPanel'),
    goals: lazy(() => import('./panels/client-goals-panel'), 'ClientGoalsPanel'),
    notes: lazy(() => import('./panels/client-notes-panel'), 'ClientNotesPanel'),
  },
};

/*
 * Registers the pages and sidebars of this feature under the keys by which they are opened. Each
 * entry holds a function that imports its module, so the code is fetched when it is needed and not
 * at the start. The name after it says which export of the module to take.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

/**
 * The keys have to match their callers: the team sidebar opens 'admin-members' and sets the
 * section 'team'.
 */
export const contribution: Contribution = {
  pages: {
    'admin-overview': lazy(() => import('./pages/admin-overview-page'), 'AdminOverviewPage'),
    'admin-members': lazy(() => import('./pages/members-page'), 'MembersPage'),
    'admin-invitations': lazy(() => import('./pages/invitations-page'), 'InvitationsPage'),
    'admin-client-groups': lazy(() => import('./pages/client-groups-page'), 'ClientGroupsPage'),
    'admin-contracts': lazy(() => import('./pages/contracts-list-page'), 'ContractsListPage'),
    'admin-company': lazy(() => import('./pages/company-settings-page'), 'CompanySettingsPage'),
    'admin-privacy': lazy(() => import('./pages/privacy-settings-page'), 'PrivacySettingsPage'),
    'admin-audit': lazy(() => import('./pages/audit-trail-page'), 'AuditTrailPage'),
    'admin-recycle-bin': lazy(() => import('./pages/recycle-bin-page'), 'RecycleBinPage'),
  },
  sidebars: {
    admin: lazy(() => import('./components/admin-sidebar'), 'AdminSidebar'),
    'contract-library': lazy(
      () => import('./components/contract-template-tree'),
      'ContractTemplateTree',
    ),
    team: lazy(() => import('./components/team-sidebar'), 'TeamSidebar'),
  },
};

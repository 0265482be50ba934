/*
 * Registers the contract pages, a profile panel and a workspace ribbon with the app. Each entry
 * pairs a dynamic import with the name of the export to take from it, so that its code is loaded
 * only when it is needed.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: {
    'contract-detail': lazy(() => import('./pages/contract-detail-page'), 'ContractDetailPage'),
    'contract-renewals': lazy(
      () => import('./pages/contract-renewals-page'),
      'ContractRenewalsPage',
    ),
    'contract-templates': lazy(
      () => import('./pages/contract-templates-page'),
      'ContractTemplatesPage',
    ),
  },
  panels: {
    profileData: lazy(() => import('./panels/client-profile-data-panel'), 'ClientProfileDataPanel'),
  },
  workspace: {
    engagementRibbon: lazy(() => import('./components/engagement-ribbon'), 'EngagementRibbon'),
  },
};

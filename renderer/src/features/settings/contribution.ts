import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  settings: {
    'alert-rules': lazy(() => import('./pages/alert-rules-page'), 'AlertRulesPage'),
    profile: lazy(() => import('./pages/profile-settings-page'), 'ProfileSettingsPage'),
  },
};

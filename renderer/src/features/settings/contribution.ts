import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  sidebars: { settings: lazy(() => import('./components/settings-sidebar'), 'SettingsSidebar') },
  settings: {
    'alert-rules': lazy(() => import('./pages/alert-rules-page'), 'AlertRulesPage'),
    features: lazy(() => import('./pages/feature-settings-page'), 'FeatureSettingsPage'),
    overview: lazy(() => import('./pages/settings-feature-home'), 'SettingsFeatureHome'),
    profile: lazy(() => import('./pages/profile-settings-page'), 'ProfileSettingsPage'),
  },
};

/*
 * Declares what the settings feature adds to the app: its sidebar and one page component for each
 * section listed. Each is wrapped in a lazy loader that names the module and the export to take
 * from it, so this list doesn't import the pages statically.
 */
import { lazy } from '@/components/lazy';
import type { Contribution, SettingsPageProps } from '@/features/contribution';

/**
 * Created once and shared by the four sections that point to it below.
 */
const ApplicationSettingsPage = lazy<'ApplicationSettingsPage', SettingsPageProps>(
  () => import('./pages/application-settings-page'),
  'ApplicationSettingsPage',
);

export const contribution: Contribution = {
  sidebars: { settings: lazy(() => import('./components/settings-sidebar'), 'SettingsSidebar') },
  settings: {
    appearance: ApplicationSettingsPage,
    language: ApplicationSettingsPage,
    units: ApplicationSettingsPage,
    sync: ApplicationSettingsPage,
    about: lazy(() => import('./pages/about-page'), 'AboutPage'),
    keyboard: lazy(() => import('./pages/keyboard-shortcuts-page'), 'KeyboardShortcutsPage'),
    'alert-rules': lazy(() => import('./pages/alert-rules-page'), 'AlertRulesPage'),
    features: lazy(() => import('./pages/feature-settings-page'), 'FeatureSettingsPage'),
    overview: lazy(() => import('./pages/settings-feature-home'), 'SettingsFeatureHome'),
    profile: lazy(() => import('./pages/profile-settings-page'), 'ProfileSettingsPage'),
  },
};

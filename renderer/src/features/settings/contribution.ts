import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  settings: {
    profile: lazy(() => import('./pages/profile-settings-page'), 'ProfileSettingsPage'),
  },
};

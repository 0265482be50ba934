/*
 * Registers the notification pages, the right sidebar and two settings pages under their keys,
 * each behind a dynamic import, so that its code loads when it is first needed.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  pages: { notifications: lazy(() => import('./pages/notifications-page'), 'NotificationsPage') },
  rightSidebars: {
    notifications: lazy(() => import('./panels/notifications-panel'), 'NotificationsPanel'),
  },
  settings: {
    notifications: lazy(
      () => import('./pages/notification-settings-page'),
      'NotificationSettingsPage',
    ),
    rules: lazy(() => import('./pages/notification-rules-page'), 'NotificationRulesPage'),
  },
};

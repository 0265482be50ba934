/*
 * Holds the pages for the dashboard, the settings and the chat inbox, which `TabContent` looks up
 * in `SHELL_PAGES` before it turns to the feature registry. Each wrapper picks its inner component
 * from a registry table by role, section or fixed key, and falls back to the placeholder if the
 * table has none.
 */
import type { ComponentType } from 'react';
import { useTranslation } from 'react-i18next';
import { ListPage } from '@/components/layout/list-page';
import { DashboardNotificationReviewBanner } from '@/features/notifications/components/notification-review-banner';
import { DASHBOARD_COMPONENTS, SETTINGS_COMPONENTS, SIDEBAR_COMPONENTS } from '@/features/registry';
import { settingsSectionOf } from '@/lib/tabs/settings-sections';
import type { Tab } from '@/lib/tabs/tab';
import type { TabType } from '@/lib/tabs/tab-types';
import { useAuthStore } from '@/stores/auth-store';
import { TabPlaceholder } from './tab-placeholder';

/**
 * An unknown or missing role counts as 'trainer', so the result is one of three keys. The preload
 * uses the same function, which keeps the loaded dashboard and the drawn one the same.
 */
export const dashboardRole = (role: string | undefined) =>
  role === 'owner' || role === 'manager' ? role : 'trainer';

function RoleDashboard({ tab }: { tab: Tab }) {
  // Subscribed, so a change of role swaps the dashboard in an open tab.
  const role = useAuthStore((state) => state.role);
  const Dashboard = DASHBOARD_COMPONENTS[dashboardRole(role)];
  return (
    <div className="flex h-full flex-col">
      <DashboardNotificationReviewBanner />
      <div className="min-h-0 flex-1 overflow-y-auto">
        {Dashboard ? <Dashboard /> : <TabPlaceholder tab={tab} />}
      </div>
    </div>
  );
}

function SettingsTabContent({ tab }: { tab: Tab }) {
  const section = settingsSectionOf(tab.params.section);
  // Other sections ignore a client id left in the params. Their key is then undefined, while
  // moving from client 'a' to client 'b' in the AI section changes the key and mounts a fresh
  // page.
  const clientId = section === 'ai' ? tab.params.clientId : undefined;
  const Page = SETTINGS_COMPONENTS[section];
  if (!Page) return <TabPlaceholder tab={tab} />;
  // One tab serves every client's AI connections, and none may inherit another's form state.
  return <Page key={clientId} section={section} clientId={clientId} />;
}

function ChatInboxPage({ tab }: { tab: Tab }) {
  const { t } = useTranslation();
  const Conversations = SIDEBAR_COMPONENTS.chat;
  if (!Conversations) return <TabPlaceholder tab={tab} />;
  return (
    <ListPage title={t('desktopNav.messages')}>
      <Conversations />
    </ListPage>
  );
}

/** The tab types whose page no feature contributes. */
export const SHELL_PAGES = new Map<TabType, ComponentType<{ tab: Tab }>>([
  ['dashboard', RoleDashboard],
  ['settings', SettingsTabContent],
  ['chat-inbox', ChatInboxPage],
]);

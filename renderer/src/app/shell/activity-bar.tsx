/*
 * Draws the vertical strip of navigation and marks the entry that belongs to what the window
 * shows. `currentItemOf` reduces the layout to a single id, and the entries that can be marked are
 * compared with it. A click asks for a tab through `navigate` or `openTab`; the strip itself keeps
 * no selection, so the mark moves only when the layout store changes. Entries that need data of
 * their own are separate components, which subscribe to it themselves.
 */
import { hasAi } from '@shared/ai/availability';
import { displayNameOf } from '@shared/people/display-name';
import { useTranslation } from 'react-i18next';
import { Avatar } from '@/components/ui/avatar';
import { UIcon } from '@/components/ui/uicon';
import { adminOverviewQuery } from '@/features/admin/lib/admin-overview-query';
import { useNotificationFeed } from '@/features/notifications/hooks/use-notification-feed';
import { useCompanyId } from '@/hooks/use-company-id';
import { useQueryClient } from '@/lib/query/view-query';
import { hasContextSidebar, isLibrarySection } from '@/lib/tabs/sections';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { screenTab, settingsTab } from '@/lib/tabs/tab-requests';
import { useAuthStore } from '@/stores/auth-store';
import { type LayoutState, openTab, useLayoutStore } from '@/stores/layout-store';
import { useLookupStore } from '@/stores/lookup-store';
import { ActivityBarItem } from './activity-bar-item';
import { ActivityTooltipButton } from './activity-tooltip-button';
import { companyHomeTab, navigate } from './navigate';

/**
 * An `id` serves three times: it is compared with the current item, completes the key of the short
 * label and names the anchor of the tour. `tasks`, for example, gives `desktopNav.compact.tasks`
 * and `nav-tasks`. A new section therefore needs a short label under its id, and an id that
 * `currentItemOf` can return.
 */
const SECTIONS = [
  { id: 'overview', labelKey: 'desktopNav.overview', icon: 'dashboard', type: 'dashboard' },
  { id: 'clients', labelKey: 'nav.clients', icon: 'user-group-2', type: 'client-list' },
  { id: 'chat', labelKey: 'desktopNav.messages', icon: 'chat', type: 'chat-inbox' },
  { id: 'library', labelKey: 'desktopNav.library', icon: 'folder', type: 'workout-template-list' },
  { id: 'tasks', labelKey: 'nav.tasks', icon: 'check-square', type: 'task-board' },
  {
    id: 'analytics',
    labelKey: 'desktopNav.analytics',
    icon: 'chart-bar',
    type: 'analytics-portfolio',
  },
] as const;

/**
 * Gives the id of the entry to mark. An id that no entry has marks none. As a selector it returns
 * a plain value, so a change of the layout redraws the bar only if this value changes.
 */
function currentItemOf(layout: LayoutState) {
  const { activeSection } = layout;
  const tab = activeTabOf(layout);
  // Before the section: opened for one client, this page belongs to the section of the clients.
  if (tab?.type === 'settings' && tab.params.section === 'ai') return 'ai';
  // Every library section shares one entry, so their ids are folded into the one that `SECTIONS`
  // knows.
  if (isLibrarySection(activeSection)) return 'library';
  // The section `team` has no entry of its own and marks the company's, which is compared with
  // `admin`.
  return activeSection === 'team' ? 'admin' : activeSection;
}

/** The sections of the application, and at its end what concerns the user. */
export function ActivityBar() {
  const { t } = useTranslation();
  const current = useLayoutStore(currentItemOf);
  // The entry that toggles the sidebar is offered only while the active tab has a sidebar to show.
  const canBrowse = useLayoutStore((layout) => hasContextSidebar(activeTabOf(layout)));
  return (
    <nav
      aria-label={t('desktopNav.mainNavigation')}
      className="flex w-18 shrink-0 flex-col overflow-y-auto border-hairline border-r pt-1 [scrollbar-width:none]"
    >
      {SECTIONS.map(({ id, labelKey, icon, type }) => (
        <ActivityBarItem
          key={id}
          icon={icon}
          label={t(labelKey)}
          compactLabel={t(`desktopNav.compact.${id}`)}
          current={current === id}
          tourAnchor={`nav-${id}`}
          onClick={() => navigate(screenTab(type, labelKey))}
        />
      ))}
      <div className="flex-1" />
      {canBrowse && (
        <ActivityBarItem
          icon="layout"
          label={t('desktopNav.browse')}
          compactLabel={t('desktopNav.compact.browse')}
          onClick={useLayoutStore.getState().toggleSidebar}
        />
      )}
      <ActivityBarItem
        icon="link"
        label={t('ai.title')}
        compactLabel={t('ai.shortTitle')}
        current={current === 'ai'}
        disabledReason={hasAi() ? undefined : t('ai.disabledTitle')}
        onClick={() => navigate(settingsTab('ai', 'ai.title'))}
      />
      <NotificationsButton current={current === 'notifications'} />
      <CompanyButton current={current === 'admin'} />
      <ActivityBarItem
        icon="cog"
        label={t('nav.settings')}
        compactLabel={t('desktopNav.compact.settings')}
        current={current === 'settings'}
        onClick={() => navigate(settingsTab('overview', 'nav.settings'))}
      />
      <div className="flex h-12 shrink-0 items-center justify-center gap-1.5">
        <HelpButton />
        <UserAvatar />
      </div>
    </nav>
  );
}

/**
 * Reads the feed here and not in `ActivityBar`, so a new unread count redraws this entry and not
 * the whole bar.
 */
function NotificationsButton({ current }: { current: boolean }) {
  const { t } = useTranslation();
  const { unreadCount } = useNotificationFeed();
  return (
    <ActivityBarItem
      icon="bell"
      count={unreadCount}
      label={t('nav.notifications')}
      compactLabel={t('desktopNav.compact.notifications')}
      current={current}
      onClick={() => openTab(screenTab('notifications', 'nav.notifications'))}
    />
  );
}

/**
 * The entry of the company. It is absent for clients, and also as long as the role isn't known.
 */
function CompanyButton({ current }: { current: boolean }) {
  const { t } = useTranslation();
  const role = useAuthStore((state) => state.role);
  const companyId = useCompanyId();
  const cache = useQueryClient();
  // Stays below the hooks: React needs the same hooks in the same order at each render, also when
  // the role arrives later.
  if (role === undefined || role === 'client') return null;

  function open(): void {
    // Asked for at the click and not while drawing, so it reflects the state of that moment. Only
    // the overview has counts worth fetching ahead; other pages are just opened.
    const tab = companyHomeTab();
    // The main process counts while the page is being loaded and drawn.
    if (tab.type === 'admin-overview') void cache.prefetchQuery(adminOverviewQuery(companyId));
    navigate(tab);
  }

  return (
    <ActivityBarItem
      icon="building"
      label={t('desktopNav.company')}
      compactLabel={t('desktopNav.compact.company')}
      current={current}
      onClick={open}
    />
  );
}

/**
 * Takes no `current`, so unlike the entries above it is not marked while its page is open.
 */
function HelpButton() {
  const { t } = useTranslation();
  return (
    <ActivityTooltipButton
      title={t('nav.help')}
      aria-label={t('nav.help')}
      data-coach-tour="nav-help"
      onClick={() => openTab(screenTab('help', 'nav.help'))}
      className="grid size-6 place-items-center rounded-full text-foreground-muted hover:text-foreground"
    >
      <UIcon name="help" size={18} />
    </ActivityTooltipButton>
  );
}

/**
 * Leads to the profile in the settings. It opens no menu, as `AccountButton` does.
 */
function UserAvatar() {
  const { t } = useTranslation();
  const userId = useAuthStore((state) => state.userId) ?? '';
  // Selects a single profile, so a change to somebody else's doesn't redraw the avatar.
  const profile = useLookupStore((state) => state.profiles.get(userId));
  // Also covers the time before the profile is in the store.
  const name = displayNameOf(profile) ?? t('common.unknownPerson');
  return (
    <ActivityTooltipButton
      title={name}
      aria-label={t('shell.userProfile', { name })}
      onClick={() => openTab(settingsTab('profile', 'nav.profile'))}
      className="flex rounded-full"
    >
      <Avatar src={profile?.avatar_url} name={name} size="xs" />
    </ActivityTooltipButton>
  );
}

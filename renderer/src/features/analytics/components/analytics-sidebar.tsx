/*
 * Lists the analytics screens the signed-in role may open, grouped in sections. `sectionsFor`
 * turns the role into sections of links, and each link opens its tab on click. The link's id does
 * triple duty: it finds the texts, becomes the tab's id and marks the current entry.
 */
import { useTranslation } from 'react-i18next';
import { SidebarNavHeading, SidebarNavItem } from '@/components/layout/sidebar-nav';
import { LibraryDescription } from '@/components/library/library-description';
import { screenTab } from '@/lib/tabs/tab-requests';
import { useAuthStore } from '@/stores/auth-store';
import { openTab, useActiveTab } from '@/stores/layout-store';
import { type SidebarLink, sectionsFor } from '../lib/sidebar-sections';

function AnalyticsSidebarLink({ link, isActive }: { link: SidebarLink; isActive: boolean }) {
  const { t } = useTranslation();
  const { id, tabType, icon, params } = link;
  // `as const` keeps the literal key type, so `t` can check the path instead of receiving a plain
  // string.
  const labelKey = `analytics.sidebar.links.${id}.label` as const;
  // Dashboard tabs carry the general overview title, while the sidebar entry keeps its own label.
  // In the click handler `id` comes after the spread so that it wins over an id from `screenTab`.
  const titleKey = tabType === 'dashboard' ? 'desktopNav.overview' : labelKey;
  const description = t(`analytics.sidebar.links.${id}.description`);
  return (
    <LibraryDescription description={description}>
      <SidebarNavItem
        icon={icon}
        current={isActive}
        aria-description={description}
        onClick={() => openTab({ ...screenTab(tabType, titleKey, params), id })}
        className="h-auto min-h-7 py-1 [&>span]:whitespace-normal"
      >
        {t(labelKey)}
      </SidebarNavItem>
    </LibraryDescription>
  );
}

export function AnalyticsSidebar() {
  const { t } = useTranslation();
  const role = useAuthStore((state) => state.role);
  // With no active tab this is undefined, and no link is marked.
  const activeId = useActiveTab()?.id;
  return (
    <nav aria-label={t('desktopNav.analytics')} className="flex h-full min-h-0 flex-col">
      <div className="min-h-0 flex-1 overflow-y-auto px-2 pb-2">
        {sectionsFor(role).map(({ title, links }) => (
          <section key={title}>
            <SidebarNavHeading>{t(`analytics.sidebar.sections.${title}`)}</SidebarNavHeading>
            {links.map((link) => (
              <AnalyticsSidebarLink key={link.id} link={link} isActive={link.id === activeId} />
            ))}
          </section>
        ))}
      </div>
      <p className="border-hairline border-t px-4 py-3 text-2xs text-foreground-subtle">
        {t('analytics.sidebar.footer')}
      </p>
    </nav>
  );
}

/*
 * Draws the settings navigation: a search field, a fixed overview entry and the groups of
 * destinations that match the search. The entry to highlight isn't kept here but derived from the
 * active tab in the layout store, so it follows tab changes made elsewhere. A click goes the other
 * way: it opens a tab, and the highlight moves once the layout has changed.
 */
import { useTranslation } from 'react-i18next';
import { SidebarNavHeading, SidebarNavItem } from '@/components/layout/sidebar-nav';
import { SearchInput } from '@/components/ui/search-input';
import { settingsSectionOf } from '@/lib/tabs/settings-sections';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { settingsTab } from '@/lib/tabs/tab-requests';
import { type LayoutState, openTab, useLayoutStore } from '@/stores/layout-store';
import { useSettingsSearch } from '../hooks/use-settings-search';
import {
  isSettingsDestinationDisabled,
  openSettingsDestination,
} from '../lib/settings-destinations';

/**
 * Null while the active tab isn't a settings tab, or when there is none; then no entry matches and
 * none is marked as current.
 */
function currentSection(layout: LayoutState) {
  const tab = activeTabOf(layout);
  if (tab?.type !== 'settings') return null;
  const section = settingsSectionOf(tab.params.section);
  // Units are shown under the language entry: a tab with section 'units' marks 'language' as
  // current.
  return section === 'units' ? 'language' : section;
}

export function SettingsSidebar() {
  const { t } = useTranslation();
  const current = useLayoutStore(currentSection);
  const { search, groups } = useSettingsSearch();
  return (
    <>
      <SearchInput {...search} className="mx-4 my-3" />
      <nav aria-label={t('settings.navigation.title')} className="px-2 pb-2">
        <SidebarNavItem
          icon="cog"
          current={current === 'overview'}
          onClick={() => openTab(settingsTab('overview', 'settings.navigation.title'))}
        >
          {t('settings.navigation.overview')}
        </SidebarNavItem>
        {groups.map(({ id, heading, destinations }) => (
          <div key={id}>
            <SidebarNavHeading>{heading}</SidebarNavHeading>
            {destinations.map((destination) => {
              // A disabled destination stays in the list, and its tooltip then gives the reason
              // instead of the description.
              const disabled = isSettingsDestinationDisabled(destination);
              return (
                <SidebarNavItem
                  key={destination.id}
                  icon={destination.icon}
                  current={destination.section === current}
                  disabled={disabled}
                  title={t(disabled ? 'ai.disabledTitle' : destination.descriptionKey)}
                  onClick={() => openSettingsDestination(destination.id)}
                >
                  {t(destination.titleKey)}
                </SidebarNavItem>
              );
            })}
          </div>
        ))}
        {groups.length === 0 && (
          <p role="status" className="px-2 pt-4 text-foreground-muted">
            {t('settings.navigation.noResults')}
          </p>
        )}
      </nav>
    </>
  );
}

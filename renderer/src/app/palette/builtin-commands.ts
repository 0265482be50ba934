/*
 * Assembles the commands that the palette offers from the start: the main sections, window
 * actions, library pages, company pages and settings. Each group is made by its own function from
 * the translator, and the groups leave out one another's pages so that none is offered twice.
 * Handlers look up the active tab when they run, whereas the company pages are chosen by the role
 * held when the list is built. The finished builder goes to usePaletteCommands, which registers
 * the result.
 */
import { isOneOf } from '@shared/core/guards';
import { foldExerciseSearchText } from '@shared/exercises/search-text';
import type { TFunction } from 'i18next';
import {
  canOpenCompanyArea,
  isSettingsDestinationDisabled,
  openSettingsDestination,
  paletteKeywords,
  SETTINGS_DESTINATIONS,
  settingsDestinationPath,
  visibleSettingsDestinations,
} from '@/features/settings/lib/settings-destinations';
import { usePaletteCommands } from '@/hooks/use-palette-commands';
import { adminTab, visibleAdminNav } from '@/lib/admin-nav';
import { requestCloseOtherTabs, requestCloseTab } from '@/lib/editors/close-tabs';
import { libraryFor } from '@/lib/tabs/sections';
import type { TabRequest } from '@/lib/tabs/tab';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { screenTab, settingsTab } from '@/lib/tabs/tab-requests';
import { tabIcon } from '@/lib/tabs/tab-types';
import { useAuthStore } from '@/stores/auth-store';
import type { PaletteCommand } from '@/stores/command-palette-store';
import { openTab, useLayoutStore } from '@/stores/layout-store';
import { useThemeStore } from '@/stores/theme-store';
import type { IconName } from '@/styles/icon-names';
import { useGlobalSearchStore } from '../search/global-search-store';
import { companyHomeTab, navigate } from '../shell/navigate';
import type { words } from './command-palette.words';

/**
 * Taken from the word list, so that a section, action or category without its words fails the type
 * check.
 */
type Section = keyof typeof words.commands.nav;
type Action = keyof typeof words.commands.action;
type Category = keyof typeof words.commands.category;

/**
 * Each row gives the section, its icon and a function that makes the tab request. The request is
 * made only when the command is chosen. The library commands also compare their sections with this
 * table.
 */
const SECTIONS: readonly (readonly [Section, IconName, () => TabRequest])[] = [
  ['clients', 'user-group-2', () => screenTab('client-list', 'nav.clients')],
  ['workouts', 'dumbbell', () => screenTab('workout-template-list', 'nav.workouts')],
  ['nutrition', 'carrot', () => screenTab('nutrition-template-list', 'nav.nutrition')],
  ['supplements', 'bottle', () => screenTab('supplement-template-list', 'nav.supplements')],
  ['surveys', 'clipboard', () => screenTab('survey-list', 'nav.surveys')],
  ['tasks', 'check-square', () => screenTab('task-board', 'nav.tasks')],
  ['chat', 'chat', () => screenTab('chat-inbox', 'desktopNav.messages')],
  ['analytics', 'chart-bar', () => screenTab('analytics-portfolio', 'desktopNav.analytics')],
  ['team', 'user-group-3', () => screenTab('admin-members', 'team.members')],
  ['settings', 'cog', () => settingsTab('overview', 'nav.settings')],
  ['admin', 'building', companyHomeTab],
];

/**
 * The untranslated section name is always a keyword, so "clients" finds the page in a German
 * palette too. Settings and admin get a translated alias on top.
 */
const createNavigationCommands = (t: TFunction): PaletteCommand[] =>
  SECTIONS.map(([section, icon, destination]) => ({
    id: `nav:${section}`,
    label: t(`commands.nav.${section}`),
    category: t('commands.category.navigation'),
    icon,
    keywords: isOneOf(['settings', 'admin'], section)
      ? [section, t(`commands.alias.${section}`)]
      : [section],
    // Reads the account whenever it is asked, so the two company sections follow a change of
    // rights without a rebuilt list.
    isAvailable: () =>
      (section !== 'team' && section !== 'admin') || canOpenCompanyArea(useAuthStore.getState()),
    handler: () => navigate(destination(), section),
  }));

/**
 * Read afresh on each call, because the active tab changes while the commands stay registered.
 */
const activeTab = () => activeTabOf(useLayoutStore.getState());

/**
 * Wraps a closing function into a handler that finds its tab at the moment of choice and does
 * nothing when no tab is open. The promise is left to itself, since closing may wait for the
 * user's answer about a draft.
 */
const onActiveTab = (close: (tabId: string) => Promise<void>) => () => {
  const tab = activeTab();
  if (tab) void close(tab.id);
};

function showNotificationPanel(): void {
  const layout = useLayoutStore.getState();
  layout.setRightSidebarSection('notifications');
  // There is only a toggle, so it must be called for a hidden sidebar only; on a visible one it
  // would hide the panel just chosen.
  if (!layout.rightSidebarVisible) layout.toggleRightSidebar();
}

/**
 * Lists the actions on tabs, layout and theme together with a few pages that are not among the
 * sections. The local helper derives the id and both texts from category and action: "tabs" and
 * "closeTab" give the id "tabs:closeTab".
 */
function createWindowCommands(t: TFunction): PaletteCommand[] {
  const { toggleSidebar, toggleBottomPanel, toggleRightSidebar } = useLayoutStore.getState();
  const { setTheme, toggleTheme } = useThemeStore.getState();
  const command = (
    category: Category,
    action: Action,
    icon: IconName,
    handler: () => void,
    more?: Pick<PaletteCommand, 'shortcut' | 'isAvailable'>,
  ): PaletteCommand => ({
    id: `${category}:${action}`,
    label: t(`commands.action.${action}`),
    category: t(`commands.category.${category}`),
    icon,
    handler,
    ...more,
  });
  // Shared by the two closing commands, which make no sense without an active tab.
  const isAvailable = () => Boolean(activeTab());
  return [
    command('navigation', 'search', 'search', useGlobalSearchStore.getState().open, {
      shortcut: 'ctrl+shift+f',
    }),
    command('navigation', 'exercises', 'dumbbell', () =>
      openTab(screenTab('exercise-library', 'search.entityPlural.exercise')),
    ),
    command('navigation', 'overview', 'dashboard', () =>
      openTab(screenTab('dashboard', 'desktopNav.overview')),
    ),
    command('navigation', 'help', 'help', () => openTab(screenTab('help', 'nav.help'))),
    command('navigation', 'notifications', 'bell', () =>
      openTab(screenTab('notifications', 'nav.notifications')),
    ),
    command('tabs', 'closeTab', 'close', onActiveTab(requestCloseTab), {
      shortcut: 'ctrl+w',
      isAvailable,
    }),
    command('tabs', 'closeOtherTabs', 'close', onActiveTab(requestCloseOtherTabs), { isAvailable }),
    command('layout', 'toggleSidebar', 'sidebar', toggleSidebar, { shortcut: 'ctrl+b' }),
    command('layout', 'toggleBottomPanel', 'layout', toggleBottomPanel, { shortcut: 'ctrl+j' }),
    command('layout', 'toggleRightSidebar', 'sidebar', toggleRightSidebar, {
      shortcut: 'ctrl+shift+b',
    }),
    command('layout', 'notificationPanel', 'bell', showNotificationPanel),
    command('theme', 'toggleTheme', 'swap', toggleTheme),
    command('theme', 'darkTheme', 'moon', () => setTheme('dark')),
    command('theme', 'lightTheme', 'sun', () => setTheme('light')),
  ];
}

/** Without the parts that the navigation names already, or the company's pages for its leaders. */
const createLibraryCommands = (t: TFunction): PaletteCommand[] =>
  libraryFor(false)
    .filter(({ section }) => !SECTIONS.some(([named]) => named === section))
    .map(({ section, type, titleKey }) => ({
      id: `open:${section}`,
      label: t(titleKey),
      category: t('desktopNav.library'),
      icon: tabIcon(type),
      // Uses the same title key for the tab as for the command, so that both carry the same name.
      handler: () => openTab(screenTab(type, titleKey)),
    }));

/**
 * Flattens the groups of the company navigation into single commands, and keeps each group's name
 * in the description. The role decides here which pages exist at all, so no command needs an
 * availability check of its own.
 */
const createCompanyCommands = (t: TFunction): PaletteCommand[] =>
  visibleAdminNav(useAuthStore.getState().role).flatMap((group) =>
    group.items.map(({ id, icon, labelKey }) => ({
      id: `open:${id}`,
      label: t(labelKey),
      category: t('desktopNav.company'),
      description: t('settings.navigation.companyPath', { title: t(group.labelKey) }),
      icon,
      // "Vertrag" finds "Verträge", too.
      keywords: [
        foldExerciseSearchText(t(labelKey)),
        ...SETTINGS_DESTINATIONS.filter(({ adminNavId }) => adminNavId === id).flatMap((page) =>
          paletteKeywords(page, t),
        ),
      ],
      // The navigation id serves twice: as the tab to open, and above to collect the keywords of
      // the settings destinations that lead to the same page.
      handler: () => openTab(adminTab(id)),
    })),
  );

/** Without the company's pages, which have their commands already. */
const createSettingsCommands = (t: TFunction): PaletteCommand[] =>
  visibleSettingsDestinations()
    .filter((destination) => !destination.adminNavId && !isSettingsDestinationDisabled(destination))
    .map((destination) => ({
      id: `open:${destination.id}`,
      label: t(destination.titleKey),
      category: t('nav.settings'),
      description: settingsDestinationPath(destination, t),
      icon: destination.icon,
      keywords: paletteKeywords(destination, t),
      // Hands over the id only, and leaves it to the settings module how the destination is
      // opened.
      handler: () => openSettingsDestination(destination.id),
    }));

/**
 * Joins the groups in a fixed order. Ids stay apart through their prefixes: "nav:" for sections,
 * the category for window actions and "open:" for the rest, where the filters keep the same page
 * from coming in twice.
 */
const createBuiltinCommands = (t: TFunction): PaletteCommand[] => [
  ...createNavigationCommands(t),
  ...createWindowCommands(t),
  ...createLibraryCommands(t),
  ...createCompanyCommands(t),
  ...createSettingsCommands(t),
];

/**
 * Passes the builder itself and not a finished list, because the labels depend on the translator
 * it is given.
 */
export const useBuiltinCommands = (): void => usePaletteCommands(createBuiltinCommands);

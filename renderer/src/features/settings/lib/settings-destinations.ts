/** The index of all settings. Sidebar, home page, search and palette list and open them alike. */
import { hasAi } from '@shared/ai/availability';
import { isOneOf } from '@shared/core/guards';
import { containsWords } from '@shared/text/contains-text';
import type { ParseKeys, TFunction } from 'i18next';
import { type AdminNavId, allAdminNavItems, isAdminNavItemVisible } from '@/lib/admin-nav';
import type { SettingsSection } from '@/lib/tabs/settings-sections';
import { screenTab, settingsTab } from '@/lib/tabs/tab-requests';
import { type TabType, tabIcon } from '@/lib/tabs/tab-types';
import { type AuthState, type PageRole, useAuthStore } from '@/stores/auth-store';
import { openTab } from '@/stores/layout-store';
import type { IconName } from '@/styles/icon-names';
import { words } from './settings-destinations.words';

/**
 * Each id is also a key under settings.navigation.groups, where settingsDestinationPath looks up
 * its text.
 */
export const SETTINGS_GROUPS = ['personal', 'app', 'coaching', 'company'] as const;
export type SettingsGroupId = (typeof SETTINGS_GROUPS)[number];

/**
 * What limits a destination to some users. The roles and the company decide whether it is listed
 * at all.
 */
interface Access {
  /** Absent: every role. */
  readonly roles?: readonly PageRole[];
  readonly requiresCompany?: boolean;
  /**
   * Has no part in canOpenSettingsDestination: these roles still see and open the page.
   */
  readonly readOnlyRoles?: readonly PageRole[];
}

/** Opens a section of the settings tab, or else a tab of `targetType`. */
export interface SettingsDestination extends Access {
  /**
   * Must be unique, since openSettingsDestination takes the first match.
   */
  readonly id: string;
  readonly section?: SettingsSection;
  readonly targetType?: TabType;
  /** Shown exactly when this entry of the console is. */
  readonly adminNavId?: AdminNavId;
  readonly titleKey: ParseKeys;
  readonly descriptionKey: ParseKeys;
  readonly icon: IconName;
  readonly group: SettingsGroupId;
  readonly keywords: readonly string[];
}

/**
 * Both builders below demand a name of this type, so a destination without a description does not
 * compile.
 */
type Described = keyof typeof words.settings.navigation.descriptions;

/**
 * The keywords are read straight from the word list and not through t, which would yield one
 * language only.
 */
const described = (name: Described) => ({
  descriptionKey: `settings.navigation.descriptions.${name}` as const,
  keywords: words.settings.navigation.keywords[name],
});

/**
 * Derives everything from the name: 'sync' gives the id settings-sync and the title
 * settings.sidebar.sync. Only 'ai' takes its title from elsewhere.
 */
const section = (
  group: SettingsGroupId,
  name: Described & SettingsSection,
  icon: IconName,
  access?: Access,
): SettingsDestination => ({
  id: `settings-${name}`,
  section: name,
  titleKey: name === 'ai' ? 'ai.title' : `settings.sidebar.${name}`,
  icon,
  group,
  ...described(name),
  ...access,
});

/**
 * One id serves as tab type, console entry and description key. No roles are set here, because the
 * console entry decides who sees the page.
 */
const consolePage = (id: Described & AdminNavId): SettingsDestination => ({
  id,
  targetType: id,
  adminNavId: id,
  titleKey: `admin.sidebar.items.${id}`,
  icon: tabIcon(id),
  group: 'company',
  requiresCompany: true,
  ...described(id),
});

/**
 * Shared with canOpenCompanyArea, so a role added here gains the company area as well as the
 * coaching sections.
 */
const STAFF = { roles: ['owner', 'manager', 'trainer'], requiresCompany: true } as const;

/**
 * Filtering keeps this order, so it is also the order of the visible destinations and of search
 * results. Every role in a readOnlyRoles list is in STAFF too; otherwise it would not see the page
 * at all.
 */
export const SETTINGS_DESTINATIONS: readonly SettingsDestination[] = [
  section('personal', 'profile', 'user'),
  section('personal', 'notifications', 'bell'),
  section('personal', 'language', 'language'),
  section('app', 'appearance', 'sun'),
  section('app', 'keyboard', 'keyboard'),
  section('app', 'sync', 'sync'),
  section('app', 'about', 'info'),
  section('coaching', 'ai', 'link', STAFF),
  section('coaching', 'rules', 'lightning', STAFF),
  section('coaching', 'alert-rules', 'alert-triangle', { ...STAFF, readOnlyRoles: ['trainer'] }),
  section('coaching', 'custom-fields', 'hashtag', { ...STAFF, readOnlyRoles: ['trainer'] }),
  section('coaching', 'features', 'toggle-right', {
    ...STAFF,
    readOnlyRoles: ['manager', 'trainer'],
  }),
  consolePage('admin-company'),
  consolePage('admin-members'),
  consolePage('admin-invitations'),
  consolePage('admin-privacy'),
];

/** That of the sidebar, for the header of the section's page. */
export const settingsIcon = (of: SettingsSection): IconName | undefined =>
  SETTINGS_DESTINATIONS.find(({ section }) => section === of)?.icon;

type Auth = Pick<AuthState, 'isAuthenticated' | 'userId' | 'companyId' | 'role'>;

/**
 * The default reads the store at the moment of the call and subscribes to nothing. A component
 * that has to follow a change of role must pass in state it has subscribed to.
 */
export function canOpenSettingsDestination(
  { adminNavId, requiresCompany, roles }: SettingsDestination,
  { isAuthenticated, userId, companyId, role }: Auth = useAuthStore.getState(),
): boolean {
  // Without a role even the personal sections stay closed, although they name no roles. A missing
  // company closes only what requires one.
  if (!isAuthenticated || !userId || !role || (requiresCompany && !companyId)) return false;
  if (roles && !roles.includes(role)) return false;
  // A console page needs an entry in the console that this role can see; an id without an entry
  // there counts as hidden.
  return (
    !adminNavId ||
    allAdminNavItems().some((item) => item.id === adminNavId && isAdminNavItemVisible(item, role))
  );
}

/**
 * An omitted auth is handed on as undefined, which makes the default of canOpenSettingsDestination
 * apply.
 */
export const visibleSettingsDestinations = (auth?: Auth): SettingsDestination[] =>
  SETTINGS_DESTINATIONS.filter((destination) => canOpenSettingsDestination(destination, auth));

/** Where the destination is found, as search results show it. */
export function settingsDestinationPath(destination: SettingsDestination, t: TFunction): string {
  const { targetType, adminNavId, titleKey, group } = destination;
  if (targetType === 'client-list') return t('settings.navigation.clientPath');
  if (adminNavId) return t('settings.navigation.companyPath', { title: t(titleKey) });
  // A section shows its group and not its own title: settings-sync gives "Settings › Application"
  // in English.
  return t('settings.navigation.targetPath', { group: t(`settings.navigation.groups.${group}`) });
}

/** Word by word, since the palette also finds letters that are scattered over a sentence. */
export const paletteKeywords = (
  { keywords, descriptionKey }: SettingsDestination,
  t: TFunction,
): string[] => [...keywords, ...t(descriptionKey).split(' ')];

export function matchingSettingsDestinations(
  query: string,
  t: TFunction,
  auth?: Auth,
): SettingsDestination[] {
  return visibleSettingsDestinations(auth).filter((destination) => {
    const { titleKey, descriptionKey, keywords } = destination;
    const path = settingsDestinationPath(destination, t);
    // The words of a query may be spread over these texts: "Firma rollen" finds admin-members
    // through its path and its keywords.
    return containsWords(query, t(titleKey), t(descriptionKey), path, ...keywords);
  });
}

/** A disabled destination stays listed, so that it can still be discovered. */
export const isSettingsDestinationDisabled = ({ section }: SettingsDestination): boolean =>
  section === 'ai' && !hasAi();

/** False, and without effect, for a destination that the sidebar would hide or dim. */
export function openSettingsDestination(id: string): boolean {
  // Searching the visible destinations makes a hidden id end like an unknown one, as undefined.
  const destination = visibleSettingsDestinations().find((each) => each.id === id);
  if (!destination || isSettingsDestinationDisabled(destination)) return false;
  // A console page has no section and gets 'overview' here too, but its targetType is tested first
  // and wins.
  const { targetType, section = 'overview', titleKey } = destination;
  openTab(targetType ? screenTab(targetType, titleKey) : settingsTab(section, titleKey));
  return true;
}

export const canOpenCompanyArea = ({ isAuthenticated, companyId, role }: Auth): boolean =>
  isAuthenticated && Boolean(companyId) && isOneOf(STAFF.roles, role);

export function openCompanyArea(): void {
  const auth = useAuthStore.getState();
  if (!canOpenCompanyArea(auth)) return;
  // A trainer lands on the members; owners and managers, the other roles that pass the check, land
  // on the overview.
  openTab(
    auth.role === 'trainer'
      ? screenTab('admin-members', 'team.members')
      : screenTab('admin-overview', 'desktopNav.company'),
  );
}

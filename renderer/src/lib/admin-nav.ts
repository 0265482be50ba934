/** The console's pages and who sees them: read by its sidebar, the settings and the palette. */
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { isOneOf } from '@shared/core/guards';
import type { TabParams } from '@/lib/tabs/tab';
import { screenTab } from '@/lib/tabs/tab-requests';
import type { IconName } from '@/styles/icon-names';
import type { words } from './admin-nav.words';

export type AdminNavRole = 'owner' | 'manager' | 'trainer';
/**
 * Taken from the texts, so a group can't be named here without having a label.
 */
export type AdminNavGroupId = keyof typeof words.admin.sidebar.groups;
export type AdminNavId = keyof typeof words.admin.sidebar.items;

export interface AdminNavItem {
  /** Also the id of the tab. */
  readonly id: AdminNavId;
  /**
   * Equal to `id` for entries built by `item`.
   */
  readonly tabType: AdminNavId;
  readonly icon: IconName;
  readonly labelKey: `admin.sidebar.items.${AdminNavId}`;
  /**
   * Without a list, `DEFAULT_ADMIN_ROLES` applies.
   */
  readonly roles?: readonly AdminNavRole[];
  /**
   * Hides the entry unless this feature is switched on, whatever the role.
   */
  readonly feature?: keyof typeof BRAND_CONFIG.features;
}

export interface AdminNavGroup {
  readonly id: AdminNavGroupId;
  readonly labelKey: `admin.sidebar.groups.${AdminNavGroupId}`;
  readonly items: readonly AdminNavItem[];
}

/**
 * Trainers are left out, so a new entry stays hidden from them until it is given `ALL_STAFF`.
 */
export const DEFAULT_ADMIN_ROLES: readonly AdminNavRole[] = ['owner', 'manager'];
const ALL_STAFF = { roles: [...DEFAULT_ADMIN_ROLES, 'trainer'] } as const;

/**
 * Derives the tab type and the label key from the id, so the three can't drift apart. The gate is
 * spread in last; without one, `roles` and `feature` stay undefined.
 */
const item = (
  id: AdminNavId,
  icon: IconName,
  gate?: Pick<AdminNavItem, 'roles' | 'feature'>,
): AdminNavItem => ({ id, tabType: id, icon, labelKey: `admin.sidebar.items.${id}`, ...gate });

const group = (id: AdminNavGroupId, items: readonly AdminNavItem[]): AdminNavGroup => ({
  id,
  labelKey: `admin.sidebar.groups.${id}`,
  items,
});

/**
 * Stands outside the groups, so code that walks `ADMIN_NAV_GROUPS` has to add it itself, as
 * `allAdminNavItems` does.
 */
export const ADMIN_OVERVIEW_ITEM = item('admin-overview', 'dashboard');

/**
 * The order here is the order in which `visibleAdminNav` and `allAdminNavItems` return the
 * entries.
 */
export const ADMIN_NAV_GROUPS: readonly AdminNavGroup[] = [
  group('people', [
    item('admin-members', 'user-group-2', ALL_STAFF),
    item('admin-invitations', 'megaphone'),
    item('admin-client-groups', 'user-group-3', ALL_STAFF),
  ]),
  group('coaching', [item('admin-contracts', 'file-edit'), item('contract-templates', 'copy')]),
  group('business', [
    item('admin-payments', 'money-bag-dollar', { roles: ['owner'], feature: 'marketplace' }),
  ]),
  group('company', [item('admin-company', 'building'), item('admin-privacy', 'shield')]),
  group('system', [item('admin-audit', 'history'), item('admin-recycle-bin', 'trash')]),
];

type Role = string | null | undefined;
type Features = Readonly<Record<string, boolean>>;

/**
 * Role and feature must both allow the entry. `admin-payments` needs an owner and `marketplace`
 * set to true; a manager fails the first test, and a feature missing from the record fails the
 * second.
 */
export const isAdminNavItemVisible = (
  { roles = DEFAULT_ADMIN_ROLES, feature }: AdminNavItem,
  role: Role,
  features: Features = BRAND_CONFIG.features,
): boolean => isOneOf(roles, role) && (!feature || features[feature] === true);

/** The groups that hold anything for this role. The overview belongs to none. */
export const visibleAdminNav = (role: Role, features?: Features): AdminNavGroup[] =>
  ADMIN_NAV_GROUPS.map((each) => ({
    ...each,
    items: each.items.filter((entry) => isAdminNavItemVisible(entry, role, features)),
  })).filter(({ items }) => items.length > 0);

/**
 * Applies no gate: the list also holds entries that the current role may not see, so filter it
 * with `isAdminNavItemVisible` before showing it.
 */
export const allAdminNavItems = (): AdminNavItem[] => [
  ADMIN_OVERVIEW_ITEM,
  ...ADMIN_NAV_GROUPS.flatMap(({ items }) => items),
];

export const adminTab = (id: AdminNavId, params?: TabParams) =>
  screenTab(id, `admin.sidebar.items.${id}`, params);

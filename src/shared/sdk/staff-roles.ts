import { isOneOf } from '../core/guards';

/** Who may use the workstation. Most senior first. */
export const DESKTOP_STAFF_ROLES = ['owner', 'admin', 'manager', 'trainer'] as const;
export type DesktopStaffRole = (typeof DESKTOP_STAFF_ROLES)[number];

export const isStaffRole = (role: unknown): role is DesktopStaffRole =>
  isOneOf(DESKTOP_STAFF_ROLES, role);

/** Company-wide staff, who need no assignment to a client. */
export const isManagementRole = (role: unknown): role is Exclude<DesktopStaffRole, 'trainer'> =>
  isStaffRole(role) && role !== 'trainer';

export const hasStaffRole = (roles: readonly string[] | null | undefined): boolean =>
  (roles ?? []).some(isStaffRole);

/** The user ids behind the role rows of a team. */
export const teamMemberUserIds = (
  roles: readonly { readonly user_id?: string | null; readonly role?: string | null }[],
): ReadonlySet<string> =>
  new Set(roles.filter(({ role }) => isStaffRole(role)).flatMap(({ user_id }) => user_id ?? []));

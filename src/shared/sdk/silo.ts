import { hasStaffRole } from './staff-roles';

/** The server's version-2 routes are split into three silos; each serves one kind of account. */
export const SILOS = ['staff', 'client', 'personal'] as const;
export type Silo = (typeof SILOS)[number];

const PERSONAL_ROLES: ReadonlySet<string> = new Set(['personal_free', 'personal_pro']);

/**
 * Staff come first: anyone who coaches somebody is staff, whatever else the account may be. Null
 * for roles that no silo serves.
 */
export function siloOf(roles: readonly string[]): Silo | null {
  if (hasStaffRole(roles)) return 'staff';
  if (roles.includes('client')) return 'client';
  return roles.some((role) => PERSONAL_ROLES.has(role)) ? 'personal' : null;
}

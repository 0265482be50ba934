import { hasStaffRole } from '@shared/staff-roles';

/** The silo of the server's version-2 routes that an account may call. */
export type RouteNamespace = 'staff' | 'client' | 'personal';

export function isRouteNamespace(value: unknown): value is RouteNamespace {
  return value === 'staff' || value === 'client' || value === 'personal';
}

/** Staff come first: who coaches somebody is staff, whatever else the account may be. */
export function namespaceForRoles(roles: readonly string[]): RouteNamespace {
  if (hasStaffRole(roles)) return 'staff';
  return roles.includes('client') ? 'client' : 'personal';
}

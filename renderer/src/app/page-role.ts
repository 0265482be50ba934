import type { PageRole } from '@/stores/auth-store';

const BY_RANK = ['owner', 'manager', 'trainer'] as const satisfies readonly PageRole[];

/** The one role by which a page judges what to offer: the most permissive of the session's. */
export function pageRoleOf(roles: readonly string[]): PageRole | undefined {
  const staff = BY_RANK.find((role) => roles.includes(role));
  // Pages know no administrators; without a role one could do nothing at all.
  if (staff || !roles.includes('admin')) return staff;
  return 'manager';
}

import type { PageRole } from '@/stores/auth-store';

const BY_RANK = ['owner', 'manager', 'trainer', 'client'] as const satisfies readonly PageRole[];

/** The one role by which a page decides what to offer: the most permissive of the session's. */
export function pageRoleOf(roles: readonly string[]): PageRole | undefined {
  // Pages know no administrators; a manager is offered nothing that the server refuses one.
  const held = roles.map((role) => (role === 'admin' ? 'manager' : role));
  return BY_RANK.find((role) => held.includes(role));
}

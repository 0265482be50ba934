import { groupBy } from '@shared/core/group-by';
import { displayNameOf } from '@shared/people/display-name';
import type { Person } from '@shared/people/person';
import { ASSIGNABLE_ROLES } from '@shared/tasks/vocabulary';
import { containsText } from '@shared/text/contains-text';
import type { UserCompanyRole } from '@/stores/lookup-store';

export interface StaffMember {
  readonly id: string;
  readonly displayName: string;
  readonly email: string;
  readonly avatarUrl: string | null;
  readonly roles: readonly (typeof ASSIGNABLE_ROLES)[number][];
}

export function buildStaffRoster(
  rows: readonly UserCompanyRole[],
  profiles: ReadonlyMap<string, Person>,
): StaffMember[] {
  const byUser = groupBy(
    rows.filter((row) => !row.deleted_at),
    (row) => row.user_id,
  );
  return [...byUser]
    .flatMap(([id, held]) => {
      const roles = ASSIGNABLE_ROLES.filter((role) => held.some((row) => row.role === role));
      if (!id || roles.length === 0) return [];
      const profile = profiles.get(id);
      const displayName = (profile && displayNameOf(profile)) || id;
      return {
        id,
        displayName,
        email: profile?.email ?? '',
        avatarUrl: profile?.avatar_url ?? null,
        roles,
      };
    })
    .sort((a, b) => a.displayName.localeCompare(b.displayName));
}

export function filterStaffRoster(roster: readonly StaffMember[], term: string): StaffMember[] {
  return roster.filter(({ displayName, email, roles }) =>
    containsText(term, displayName, email, ...roles),
  );
}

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
  /** None for somebody who has left the team. */
  readonly roles: readonly (typeof ASSIGNABLE_ROLES)[number][];
}

type Profiles = ReadonlyMap<string, Person>;

function memberOf(
  id: string,
  roles: StaffMember['roles'],
  profiles: Profiles,
  unnamed = id,
): StaffMember {
  const profile = profiles.get(id);
  return {
    id,
    displayName: displayNameOf(profile) ?? unnamed,
    email: profile?.email ?? '',
    avatarUrl: profile?.avatar_url ?? null,
    roles,
  };
}

export function buildStaffRoster(
  rows: readonly UserCompanyRole[],
  profiles: Profiles,
): StaffMember[] {
  return [...groupBy(rows, (row) => row.user_id)]
    .flatMap(([id, held]) => {
      const roles = ASSIGNABLE_ROLES.filter((role) => held.some((row) => row.role === role));
      return id && roles.length > 0 ? memberOf(id, roles, profiles) : [];
    })
    .sort((a, b) => a.displayName.localeCompare(b.displayName));
}

/**
 * Those among `ids` who have left the team. Work stays theirs until somebody else gets it, so they
 * must not vanish from what shows whose it is.
 */
export function formerStaff(
  roster: readonly StaffMember[],
  ids: readonly string[],
  profiles: Profiles,
  unnamed: string,
): StaffMember[] {
  // Before the roles are there, nobody is known to have left.
  if (roster.length === 0) return [];
  const present = new Set(roster.map(({ id }) => id));
  return [...new Set(ids)]
    .filter((id) => !present.has(id))
    .map((id) => memberOf(id, [], profiles, unnamed));
}

export function filterStaffRoster(roster: readonly StaffMember[], term: string): StaffMember[] {
  return roster.filter(({ displayName, email, roles }) =>
    containsText(term, displayName, email, ...roles),
  );
}

/** Who may be a client's trainer. Who may assign one is a matter of the permission table. */
import { DESKTOP_STAFF_ROLES, type DesktopStaffRole, isStaffRole } from '../sdk/staff-roles';

/** All staff may coach. Most senior first. */
export const COACHING_ROLES = DESKTOP_STAFF_ROLES;
export type CoachingRole = DesktopStaffRole;
export const canCoach = isStaffRole;

/** A row of `user_company_roles`. A person may have several. */
export interface CoachingRoleRow {
  readonly user_id?: string | null | undefined;
  readonly role?: string | null | undefined;
}

export interface CoachProfile {
  readonly id: string;
  readonly first_name?: string | null | undefined;
  readonly last_name?: string | null | undefined;
  readonly email?: string | null | undefined;
}

export const coachUserIds = (rows: readonly CoachingRoleRow[]): ReadonlySet<string> =>
  new Set(rows.flatMap(({ user_id, role }) => (user_id && canCoach(role) ? user_id : [])));

/** By last name, first name, then e-mail address; a missing one sorts first. */
export function compareProfiles(a: CoachProfile, b: CoachProfile): number {
  const by = (field: keyof CoachProfile) => (a[field] ?? '').localeCompare(b[field] ?? '');
  return by('last_name') || by('first_name') || by('email');
}

export function selectCoaches<Profile extends CoachProfile>(
  profiles: readonly Profile[],
  rows: readonly CoachingRoleRow[],
): Profile[] {
  const coaches = coachUserIds(rows);
  return profiles.filter(({ id }) => coaches.has(id)).sort(compareProfiles);
}

/*
 * Decides who may supervise whom from the position of their roles on one ladder of staff roles.
 * Role rows are first gathered by user, each set of roles is reduced to its most senior rank, and
 * two ranks are then compared. The selectors apply that comparison to every profile and sort those
 * that pass.
 */
import { DESKTOP_STAFF_ROLES, isStaffRole } from '../sdk/staff-roles';
import { type CoachingRoleRow, type CoachProfile, compareProfiles } from './coaching-roles';
import { groupIds } from './group-ids';

/** Most senior first: a lower rank outranks a higher one. */
export const SUPERVISION_LADDER = DESKTOP_STAFF_ROLES;

type Role = CoachingRoleRow['role'];

/**
 * Null means that the role is not on the ladder, while 0 is the most senior rank, so callers must
 * compare with null and not test for truth.
 */
export const staffRank = (role: Role): number | null =>
  isStaffRole(role) ? SUPERVISION_LADDER.indexOf(role) : null;

/**
 * Searches the ladder rather than the given roles, so the first match is the most senior one
 * whatever their order.
 */
export const mostSeniorStaffRank = (roles: readonly Role[]): number | null =>
  staffRank(SUPERVISION_LADDER.find((role) => roles.includes(role)));

export const rolesByUser = (rows: readonly CoachingRoleRow[]): Map<string, string[]> =>
  groupIds(rows.map(({ user_id, role }) => [user_id, role]));

/** Only strict seniority counts, and each side counts with its most senior role. */
export function canSupervise(
  supervisorRoles: readonly Role[],
  subordinateRoles: readonly Role[],
  isSamePerson = false,
): boolean {
  const above = mostSeniorStaffRank(supervisorRoles);
  const below = mostSeniorStaffRank(subordinateRoles);
  // For a trainer who is also a manager, the manager's lower index counts, so they can supervise a
  // plain trainer but not another manager.
  return !isSamePerson && above !== null && below !== null && above < below;
}

export const canBeSupervised = (roles: readonly Role[]): boolean => canSupervise(['owner'], roles);

/** The possible supervisors of someone with these roles, who may so far only be invited. */
export function selectSupervisorsForRole<Profile extends CoachProfile>(
  profiles: readonly Profile[],
  rows: readonly CoachingRoleRow[],
  subordinateRoles: readonly Role[],
  subordinateId?: string | null,
): Profile[] {
  const roles = rolesByUser(rows);
  // The filter returns a new array, so sorting it leaves the caller's profiles in their order.
  return profiles
    .filter(({ id }) => canSupervise(roles.get(id) ?? [], subordinateRoles, id === subordinateId))
    .sort(compareProfiles);
}

export function selectSupervisorsFor<Profile extends CoachProfile>(
  profiles: readonly Profile[],
  rows: readonly CoachingRoleRow[],
  subordinateId: string,
): Profile[] {
  const roles = rows.filter(({ user_id }) => user_id === subordinateId).map(({ role }) => role);
  return selectSupervisorsForRole(profiles, rows, roles, subordinateId);
}

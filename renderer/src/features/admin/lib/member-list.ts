import type { Invitation } from '@shared/bridge/members/invitations';
import { isClosed } from '@shared/contracts/contract-changes';
import { groupBy } from '@shared/core/group-by';
import { sortRows } from '@shared/core/sort-rows';
import { findMissingCoaching, isCurrent } from '@shared/people/admin-overview';
import type { CompanyCoaching, ListedContract } from '@shared/people/company-coaching';
import { selectOpenInvitations } from '@shared/people/open-invitations';
import type { Person } from '@shared/people/person';
import { rolesByUser, SUPERVISION_LADDER } from '@shared/people/supervision';
import { groupClientsByTrainer, groupTrainersByClient } from '@shared/people/trainer-rosters';
import { containsText } from '@shared/text/contains-text';
import { personNameOf } from '@/lib/person-name';
import { plainAddress } from './invitation-list';

const ROLE_ORDER: readonly string[] = [...SUPERVISION_LADDER, 'client'];

export function byRank(a: string, b: string): number {
  const rank = (role: string) =>
    ROLE_ORDER.includes(role) ? ROLE_ORDER.indexOf(role) : ROLE_ORDER.length;
  return rank(a) - rank(b) || a.localeCompare(b);
}

export interface Member {
  readonly id: string;
  readonly profile: Person;
  /** Empty for a profile with neither name nor address. */
  readonly name: string;
  /** The most senior first. */
  readonly roles: readonly string[];
  /** As "My clients" has them, like the trainers. */
  readonly clientIds: readonly string[];
  readonly trainerIds: readonly string[];
  /** As the overview counts it, where a contract that is over still covers whoever has no other. */
  readonly lacksTrainer: boolean;
  /** Where this client's trainers are edited. */
  readonly contract: ListedContract | undefined;
}

export interface CompanyPeople extends CompanyCoaching {
  readonly profiles: ReadonlyMap<string, Person>;
}

/** The active contract, else one that nobody has closed, else the one that began last. */
function leadingContract(contracts: readonly ListedContract[] = []): ListedContract | undefined {
  const weight = ({ status, state = status, start_date }: ListedContract) =>
    `${Number(state === 'active')}${Number(!isClosed({ state }))} ${start_date ?? ''}`;
  return [...contracts].sort((a, b) => (weight(a) < weight(b) ? 1 : -1))[0];
}

/** Everybody in the company, by name. Whoever has no role row is there by a contract: a client. */
export function buildMembers({ profiles, roles, contracts, assignments }: CompanyPeople): Member[] {
  const rolesOf = rolesByUser(roles);
  const missing = findMissingCoaching({ contracts, assignments, roles });
  const present = contracts.filter(isCurrent);
  const clientsOf = groupClientsByTrainer(missing.assignments, present);
  const trainersOf = groupTrainersByClient(missing.assignments, present);
  const contractsOf = groupBy(contracts, ({ client_id }) => client_id);
  const ids = new Set([...rolesOf.keys(), ...contractsOf.keys()]);
  const known = [...ids].flatMap((id) => profiles.get(id ?? '') ?? []);
  const members = known.map((profile) => {
    const { id } = profile;
    return {
      id,
      profile,
      name: personNameOf(profile),
      roles: [...(rolesOf.get(id) ?? ['client'])].sort(byRank),
      clientIds: clientsOf.get(id) ?? [],
      trainerIds: trainersOf.get(id) ?? [],
      lacksTrainer: missing.clients.has(id),
      contract: leadingContract(contractsOf.get(id)),
    };
  });
  return sortRows(members, { sortValue: ({ name }) => name }, 'asc');
}

/** A line of the members page, under the heading of `role`. */
export type MemberEntry = { readonly id: string; readonly role: string } & (
  | { readonly member: Member; readonly invitation?: undefined }
  | { readonly invitation: Invitation; readonly member?: undefined }
);

/** Without those to people who have the role already, such as a client whom staff had entered. */
function awaited(
  invitations: readonly Invitation[],
  members: readonly Member[],
): readonly Invitation[] {
  const held = new Set(
    members
      .filter(({ profile }) => profile.email)
      .flatMap(({ profile, roles }) =>
        roles.map((role) => `${plainAddress(profile.email)} ${role}`),
      ),
  );
  return invitations.filter(
    ({ invited_email, invited_role }) =>
      !held.has(`${plainAddress(invited_email)} ${invited_role || 'client'}`),
  );
}

/** How many lines the list has for every role, and for `all`. Members with two count for both. */
export function memberCounts(
  members: readonly Member[],
  invitations: readonly Invitation[],
  search: string,
): ReadonlyMap<string, number> {
  const invited = selectOpenInvitations(awaited(invitations, members), {
    roleFilter: 'all',
    search,
  });
  const counts = new Map([...invited].map(([role, rows]) => [role, rows.length]));
  const found = members.filter(({ name, profile }) => containsText(search, name, profile.email));
  for (const role of found.flatMap(({ roles }) => roles))
    counts.set(role, (counts.get(role) ?? 0) + 1);
  return counts.set('all', found.length + [...invited.values()].flat().length);
}

/** By role; within one, those who are invited first, since a long list would bury them. */
export function memberEntries(
  members: readonly Member[],
  invitations: readonly Invitation[],
  roleFilter: string,
  search: string,
): MemberEntry[] {
  const byId = new Map(invitations.map((invitation) => [invitation.id, invitation]));
  const open = selectOpenInvitations(awaited(invitations, members), { roleFilter, search });
  const invited = [...open.values()].flat().flatMap(({ id, role }) => {
    const invitation = byId.get(id);
    return invitation ? [{ id, role, invitation }] : [];
  });
  const joined = members
    .filter(
      ({ roles, name, profile }) =>
        (roleFilter === 'all' || roles.includes(roleFilter)) &&
        containsText(search, name, profile.email),
    )
    .map((member) => ({
      id: member.id,
      role: roleFilter === 'all' ? (member.roles[0] ?? 'client') : roleFilter,
      member,
    }));
  const groups = groupBy<MemberEntry, string>([...invited, ...joined], ({ role }) => role);
  return [...groups].sort(([a], [b]) => byRank(a, b)).flatMap(([, entries]) => entries);
}

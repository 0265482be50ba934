import type { ClientRosterItem, ClientRosterTrainer } from '@shared/clients/roster';
import { teamMemberUserIds } from '@shared/people/staff-roles';
import type { TableRow } from '@shared/sdk/table-row';
import type { MirrorReader } from '../persistence/reader/mirror-reader';

export const ROSTER_TABLES = [
  'user_company_roles',
  'client_contracts',
  'profiles',
  'client_trainer_assignments',
  'client_group_memberships',
  'client_groups',
  'trainer_substitutions',
] as const;

/** A company's clients as one staff member sees them, before any filter. */
export interface Roster {
  /** The caller's own clients first, then by name. */
  readonly items: readonly ClientRosterItem[];
  /** The times for which the caller stands in for a colleague. */
  readonly substitutions: readonly {
    readonly absentId: string;
    readonly name: string;
    readonly starts: string;
    readonly ends: string;
  }[];
  /** The assignments on active contracts: only those can be covered. */
  readonly activeClientTrainers: readonly Assignment[];
}

interface Assignment {
  readonly clientId: string;
  readonly trainerId: string;
}

type GroupBadge = Pick<ClientRosterItem, 'groupAbbreviation' | 'groupColor'>;

const { compare } = new Intl.Collator();

const inRosterOrder = (a: ClientRosterItem, b: ClientRosterItem): number =>
  Number(b.isMine) - Number(a.isMine) ||
  compare(a.lastName, b.lastName) ||
  compare(a.firstName, b.firstName);

function displayName(profile: TableRow<'profiles'> | undefined): string {
  if (!profile) return 'Trainer';
  return `${profile.first_name ?? ''} ${profile.last_name ?? ''}`.trim() || (profile.email ?? '');
}

export function loadRoster(reader: MirrorReader, companyId: string, userId: string): Roster {
  const where = { company_id: companyId };
  const roles = reader
    .rows('user_company_roles', { where })
    .flatMap(({ user_id, role }) => (user_id ? [{ user_id, role: role ?? '' }] : []));
  const contracts = reader.rows('client_contracts', { where });
  const profiles = reader.byIds(
    'profiles',
    new Set([
      ...roles.map(({ user_id }) => user_id),
      ...contracts.flatMap(({ client_id }) => client_id ?? []),
    ]),
  );
  const nameOf = (id: string) => displayName(profiles.get(id));

  const assignments = currentAssignments(reader, contracts);
  const trainersOf = new Map<string, ClientRosterTrainer[]>();
  for (const { clientId, trainerId } of assignments) {
    const trainers = trainersOf.get(clientId) ?? [];
    if (trainers.some(({ id }) => id === trainerId)) continue;
    trainersOf.set(clientId, [...trainers, { id: trainerId, name: nameOf(trainerId) }]);
  }

  const team = teamMemberUserIds(roles);
  const badges = groupBadges(reader, companyId);
  const items = [...profiles.values()]
    .filter(({ id, is_coach }) => !is_coach && !team.has(id))
    .map((profile): ClientRosterItem => {
      const trainers = trainersOf.get(profile.id) ?? [];
      return {
        id: profile.id,
        firstName: profile.first_name ?? '',
        lastName: profile.last_name ?? '',
        email: profile.email ?? '',
        avatarUrl: profile.avatar_url ?? null,
        phone: profile.phone ?? null,
        fitnessLevel: profile.fitness_level ?? null,
        isCoach: false,
        trainers,
        isMine: trainers.some(({ id }) => id === userId),
        ...badges.get(profile.id),
      };
    });

  const substitutions = reader.rows('trainer_substitutions', {
    where: { ...where, substitute_trainer_id: userId, status: 'active' },
  });
  return {
    items: items.sort(inRosterOrder),
    substitutions: substitutions.flatMap(({ absent_trainer_id: absentId, starts_at, ends_at }) =>
      absentId
        ? [{ absentId, name: nameOf(absentId), starts: starts_at ?? '', ends: ends_at ?? '' }]
        : [],
    ),
    activeClientTrainers: assignments.filter(({ isActive }) => isActive),
  };
}

function currentAssignments(
  reader: MirrorReader,
  contracts: readonly TableRow<'client_contracts'>[],
): (Assignment & { readonly isActive: boolean })[] {
  const current = new Map(
    contracts
      .filter(({ status }) => status === 'active' || status === 'pending')
      .map((contract) => [contract.id, contract]),
  );
  return reader
    .rows('client_trainer_assignments', {
      where: { client_contract_id: { in: [...current.keys()] } },
    })
    .flatMap(({ client_contract_id, trainer_id: trainerId }) => {
      const contract = current.get(client_contract_id ?? '');
      if (!contract?.client_id || !trainerId) return [];
      return [{ clientId: contract.client_id, trainerId, isActive: contract.status === 'active' }];
    });
}

/** By client. Of several memberships in groups that have an abbreviation, the last one counts. */
function groupBadges(reader: MirrorReader, company_id: string): Map<string, GroupBadge> {
  const groups = reader.rows('client_groups', { where: { company_id } });
  const groupsById = new Map(groups.map((group) => [group.id, group]));
  const badges = new Map<string, GroupBadge>();
  for (const membership of reader.rows('client_group_memberships', { where: { company_id } })) {
    const group = groupsById.get(membership.group_id ?? '');
    if (!membership.client_id || !group?.abbreviation) continue;
    badges.set(membership.client_id, {
      groupAbbreviation: group.abbreviation,
      ...(group.color && { groupColor: group.color }),
    });
  }
  return badges;
}

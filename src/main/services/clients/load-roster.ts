import type { ClientRosterItem, ClientRosterTrainer } from '@shared/clients/roster';
import { isClosed } from '@shared/contracts/contract-changes';
import { contractStates, isActive } from '@shared/contracts/contract-life';
import { groupBy } from '@shared/core/group-by';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import {
  isCurrent,
  type OverviewContractRow,
  presentContracts,
} from '@shared/people/admin-overview';
import { joinName } from '@shared/people/display-name';
import { teamMemberUserIds } from '@shared/sdk/staff-roles';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import type { Steps } from '../persistence/reader/read-memo';

/** A company's clients as one staff member sees them, before any filter. */
export interface Roster {
  /** The caller's own clients first, then by name. */
  readonly items: readonly ClientRosterItem[];
  /** The times for which the caller substitutes for a colleague. */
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

export const ROSTER_TABLES = [
  'user_company_roles',
  'client_contracts',
  'profiles',
  'client_trainer_assignments',
  'client_groups',
  'client_group_memberships',
  'trainer_substitutions',
] as const;

type GroupBadge = Pick<ClientRosterItem, 'groupAbbreviation' | 'groupColor'>;

const { compare } = new Intl.Collator();

const inRosterOrder = (a: ClientRosterItem, b: ClientRosterItem): number =>
  Number(b.isMine) - Number(a.isMine) ||
  compare(a.lastName, b.lastName) ||
  compare(a.firstName, b.firstName);

const text = (value: unknown): string => textOrNull(value) ?? '';

const PROFILE_COLUMNS = [
  'id',
  'first_name',
  'last_name',
  'email',
  'avatar_url',
  'phone',
  'fitness_level',
  'is_coach',
] as const;

const CONTRACT_COLUMNS = ['id', 'client_id', 'status', 'start_date'] as const;

function displayName(profile: UnknownRecord | undefined): string {
  if (!profile) return 'Trainer';
  return joinName(profile.first_name, profile.last_name) || text(profile.email);
}

export function* loadRoster(
  reader: MirrorReader,
  companyId: string,
  userId: string,
  today: string,
): Steps<Roster> {
  const where = { company_id: companyId };
  const roles = reader
    .columns('user_company_roles', ['user_id', 'role'], { where })
    .map(({ user_id, role }) => ({ user_id: text(user_id), role: text(role) }));
  const contracts = yield* reader.inParts('client_contracts', (part) =>
    reader.columns('client_contracts', CONTRACT_COLUMNS, { where, part }),
  );
  const members = new Set([
    ...roles.map(({ user_id }) => user_id),
    ...contracts.map(({ client_id }) => text(client_id)),
  ]);
  // Nearly everybody in the mirror is a member; looking each one up would take twice as long.
  const people = yield* reader.inParts('profiles', (part) =>
    reader.columns('profiles', PROFILE_COLUMNS, { part }),
  );
  const profiles = new Map(
    people.map((profile) => [text(profile.id), profile] as const).filter(([id]) => members.has(id)),
  );
  const nameOf = (id: string) => displayName(profiles.get(id));
  yield;

  const present = datedContracts(reader, contracts, today);
  yield;
  const assignments = currentAssignments(
    present,
    yield* reader.inParts('client_trainer_assignments', (part) =>
      reader.columns('client_trainer_assignments', ['client_contract_id', 'trainer_id'], { part }),
    ),
  );
  const trainersOf = new Map<string, ClientRosterTrainer[]>();
  for (const { clientId, trainerId } of assignments) {
    const trainers = trainersOf.get(clientId) ?? [];
    if (trainers.some(({ id }) => id === trainerId)) continue;
    trainersOf.set(clientId, [...trainers, { id: trainerId, name: nameOf(trainerId) }]);
  }
  yield;

  const team = teamMemberUserIds(roles);
  const badges = groupBadges(reader, companyId);
  yield;
  const items = [...profiles]
    .filter(([id, { is_coach }]) => !is_coach && !team.has(id))
    .map(([clientId, profile]): ClientRosterItem => {
      const trainers = trainersOf.get(clientId) ?? [];
      return {
        id: clientId,
        firstName: text(profile.first_name),
        lastName: text(profile.last_name),
        email: text(profile.email),
        avatarUrl: textOrNull(profile.avatar_url),
        phone: textOrNull(profile.phone),
        fitnessLevel: textOrNull(profile.fitness_level),
        isCoach: false,
        trainers,
        isMine: trainers.some(({ id }) => id === userId),
        ...badges.get(clientId),
      };
    });
  yield;
  items.sort(inRosterOrder);
  yield;

  const substitutions = reader.rows('trainer_substitutions', {
    where: { ...where, substitute_trainer_id: userId, status: 'active' },
  });
  return {
    items,
    substitutions: substitutions.flatMap(({ absent_trainer_id: absentId, starts_at, ends_at }) =>
      absentId
        ? [{ absentId, name: nameOf(absentId), starts: starts_at ?? '', ends: ends_at ?? '' }]
        : [],
    ),
    activeClientTrainers: assignments.filter(({ isActive }) => isActive),
  };
}

/** Dates only matter for whoever has several contracts: reading them for everybody takes long. */
function datedContracts(
  reader: MirrorReader,
  contracts: readonly UnknownRecord[],
  today: string,
): OverviewContractRow[] {
  const listed = contracts.map((row) => ({
    id: text(row.id),
    client_id: text(row.client_id),
    status: text(row.status),
    start_date: text(row.start_date),
  }));
  const dated = [...groupBy(listed, ({ client_id }) => client_id).values()]
    .filter(
      (own) =>
        own.filter((row) => !isClosed(row)).length > 1 || own.some((row) => row.start_date > today),
    )
    .flatMap((own) => own.map(({ id }) => id));
  const rows = reader.byIds('client_contracts', dated);
  const states = contractStates([...rows.values()], today);
  return presentContracts(listed.map((row) => ({ ...row, state: states.get(row.id) }))).filter(
    isCurrent,
  );
}

function currentAssignments(
  contracts: readonly OverviewContractRow[],
  assignments: readonly UnknownRecord[],
): (Assignment & { readonly isActive: boolean })[] {
  const current = new Map(contracts.map((contract) => [contract.id, contract]));
  return assignments.flatMap(({ client_contract_id, trainer_id }) => {
    const contract = current.get(text(client_contract_id));
    const trainerId = text(trainer_id);
    if (!contract?.client_id || !trainerId) return [];
    return [{ clientId: contract.client_id, trainerId, isActive: isActive(contract) }];
  });
}

/** By client. Of several memberships in groups that have an abbreviation, the last one counts. */
function groupBadges(reader: MirrorReader, company_id: string): Map<string, GroupBadge> {
  const groups = reader.rows('client_groups', { where: { company_id } });
  const groupsById = new Map(groups.map((group) => [group.id, group]));
  const badges = new Map<string, GroupBadge>();
  const memberships = reader.columns('client_group_memberships', ['client_id', 'group_id'], {
    where: { company_id },
  });
  for (const { client_id, group_id } of memberships) {
    const group = groupsById.get(text(group_id));
    if (!group?.abbreviation) continue;
    badges.set(text(client_id), {
      groupAbbreviation: group.abbreviation,
      ...(group.color && { groupColor: group.color }),
    });
  }
  return badges;
}

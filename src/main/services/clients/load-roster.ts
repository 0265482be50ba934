/*
 * Builds the roster of a company from mirrored tables, as seen by one staff member on one day. It
 * runs as a generator that reads large tables in parts and yields between steps, so the caller can
 * let other work in or give up midway. Contracts come first, because they decide who is a member,
 * what standing a client has and which assignments count; names, trainers and group badges are
 * then joined in memory. Searching, paging and the current instant are left to whoever uses the
 * result.
 */
import type { ClientRosterItem, ClientRosterTrainer } from '@shared/clients/roster';
import { isClosed } from '@shared/contracts/contract-changes';
import { contractStates, isActive } from '@shared/contracts/contract-life';
import { groupBy } from '@shared/core/group-by';
import { textOrNull } from '@shared/core/guards';
import {
  isCurrent,
  type OverviewAssignmentRow,
  type OverviewContractRow,
  presentContracts,
} from '@shared/people/admin-overview';
import { displayNameOf } from '@shared/people/display-name';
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
    /**
     * Empty when the row has no time; an empty start reads as already begun, an empty end as
     * already over.
     */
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

/**
 * The memo takes these as the tables the roster depends on. A table that is read below but missing
 * here could change without the roster being loaded again.
 */
export const ROSTER_TABLES = [
  'user_company_roles',
  'client_contracts',
  'profiles',
  'client_trainer_assignments',
  'client_groups',
  'client_group_memberships',
  'trainer_substitutions',
] as const;

type GroupBadge = Pick<ClientRosterItem, 'groupName' | 'groupAbbreviation' | 'groupColor'>;

/**
 * An own client `a` against another's `b` gives 0 - 1 = -1 and so comes first; names decide only
 * between equals.
 */
const inRosterOrder = (a: ClientRosterItem, b: ClientRosterItem): number =>
  Number(b.isMine) - Number(a.isMine) ||
  a.lastName.localeCompare(b.lastName) ||
  a.firstName.localeCompare(b.firstName);

const PROFILE_FIELDS = [
  'first_name',
  'last_name',
  'email',
  'avatar_url',
  'phone',
  'fitness_level',
  'is_coach',
] as const;

const CONTRACT_FIELDS = ['client_id', 'status', 'start_date', 'end_date'] as const;

export function* loadRoster(
  reader: MirrorReader,
  companyId: string,
  userId: string,
  today: string,
): Steps<Roster> {
  const where = { company_id: companyId };
  const roles = reader.fields('user_company_roles', ['user_id', 'role'], { where });
  const contracts = yield* reader.inParts('client_contracts', (part) =>
    reader.fields('client_contracts', CONTRACT_FIELDS, { where, part }),
  );
  // A profile counts if its person has a role or a contract in this company; others in the mirror
  // are left out below.
  const members = new Set([
    ...roles.map(({ user_id }) => user_id),
    ...contracts.map(({ client_id }) => client_id),
  ]);
  // Nearly everybody in the mirror is a member; looking each one up would take twice as long.
  const people = yield* reader.inParts('profiles', (part) =>
    reader.fields('profiles', PROFILE_FIELDS, { part }),
  );
  const profiles = new Map(
    people.filter(({ id }) => members.has(id)).map((profile) => [profile.id, profile]),
  );
  // "Trainer" stands in for somebody without a loaded profile, while a profile without a usable
  // name gives an empty text.
  const nameOf = (id: string) => {
    const profile = profiles.get(id);
    return profile ? (displayNameOf(profile) ?? '') : 'Trainer';
  };
  yield;

  const dated = datedContracts(reader, contracts, today);
  yield;
  // Members without any contract get no entry here, and so no standing.
  const standings = new Map(
    [...groupBy(dated, ({ client_id }) => client_id)].map(([id, own]) => [id, standingOf(own)]),
  );
  yield;
  const assignments = currentAssignments(
    presentContracts(dated).filter(isCurrent),
    yield* reader.inParts('client_trainer_assignments', (part) =>
      reader.fields('client_trainer_assignments', ['client_contract_id', 'trainer_id'], { part }),
    ),
  );
  const trainersOf = new Map<string, ClientRosterTrainer[]>();
  for (const { clientId, trainerId } of assignments) {
    const trainers = trainersOf.get(clientId) ?? [];
    // A trainer assigned on two contracts of the same client is listed once.
    if (trainers.some(({ id }) => id === trainerId)) continue;
    trainersOf.set(clientId, [...trainers, { id: trainerId, name: nameOf(trainerId) }]);
  }
  yield;

  const team = teamMemberUserIds(roles);
  const badges = yield* groupBadges(reader, companyId);
  yield;
  // Staff are left out even if they have a contract of their own, as is anyone flagged as a coach.
  const items = [...profiles]
    .filter(([id, { is_coach }]) => !is_coach && !team.has(id))
    .map(([clientId, profile]): ClientRosterItem => {
      // `isMine` below follows from these trainers, so an assignment on a contract that no longer
      // counts does not make the client an own one.
      const trainers = trainersOf.get(clientId) ?? [];
      const standing = standings.get(clientId);
      return {
        id: clientId,
        firstName: profile.first_name ?? '',
        lastName: profile.last_name ?? '',
        email: profile.email ?? '',
        avatarUrl: textOrNull(profile.avatar_url),
        phone: textOrNull(profile.phone),
        fitnessLevel: textOrNull(profile.fitness_level),
        isCoach: false,
        trainers,
        isMine: trainers.some(({ id }) => id === userId),
        ...(standing && { standing }),
        ...badges.get(clientId),
      };
    });
  yield;
  items.sort(inRosterOrder);
  yield;

  // Periods are kept, not judged, because the roster may be reused for minutes in which a
  // substitution starts or ends.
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

function standingOf(contracts: readonly OverviewContractRow[]): ClientRosterItem['standing'] {
  const open = contracts.filter((contract) => !isClosed(contract));
  // Has to come before the next line: `every` is true for an empty list, so a client without open
  // contracts would pass as pending.
  if (open.length === 0) return 'former';
  // One active contract beside a pending one is enough for no special standing.
  return open.every(({ status }) => status === 'pending') ? 'pending' : undefined;
}

/**
 * With what each is called today. Dates only matter for whoever has several contracts, or one that has
 * yet to begin or ran out: reading them for everybody takes long.
 */
function datedContracts(
  reader: MirrorReader,
  contracts: readonly OverviewContractRow[],
  today: string,
): OverviewContractRow[] {
  // With 2026-06-15 as today, a single open contract that ended on 2026-06-14 is picked, while one
  // without dates is not: a missing start never lies ahead, and a missing end counts as today. All
  // contracts of a picked client are taken, closed ones included, so that they are judged
  // together.
  const dated = [...groupBy(contracts, ({ client_id }) => client_id).values()]
    .filter(
      (own) =>
        own.filter((row) => !isClosed(row)).length > 1 ||
        own.some((row) => (row.start_date ?? '') > today) ||
        own.some((row) => !isClosed(row) && (row.end_date ?? today) < today),
    )
    .flatMap((own) => own.map(({ id }) => id));
  const rows = reader.byIds('client_contracts', dated);
  const states = contractStates([...rows.values()], today);
  // Contracts that were not picked keep an undefined state and go by their other fields.
  return contracts.map((row) => ({ ...row, state: states.get(row.id) }));
}

function currentAssignments(
  contracts: readonly OverviewContractRow[],
  assignments: readonly OverviewAssignmentRow[],
): (Assignment & { readonly isActive: boolean })[] {
  // Holds only the contracts passed in, so assignments on any other contract drop out in the
  // lookup below, as do those without a trainer.
  const current = new Map(contracts.map((contract) => [contract.id, contract]));
  return assignments.flatMap(({ client_contract_id, trainer_id: trainerId }) => {
    const contract = current.get(client_contract_id ?? '');
    if (!contract?.client_id || !trainerId) return [];
    return [{ clientId: contract.client_id, trainerId, isActive: isActive(contract) }];
  });
}

/** By client. Of several memberships in groups that have an abbreviation, the last one counts. */
function* groupBadges(reader: MirrorReader, company_id: string): Steps<Map<string, GroupBadge>> {
  const where = { company_id };
  const groups = reader.rows('client_groups', { where });
  const groupsById = new Map(groups.map((group) => [group.id, group]));
  const badges = new Map<string, GroupBadge>();
  const memberships = yield* reader.inParts('client_group_memberships', (part) =>
    reader.fields('client_group_memberships', ['client_id', 'group_id'], { where, part }),
  );
  for (const { client_id, group_id } of memberships) {
    const group = groupsById.get(group_id ?? '');
    // Skipping leaves the badge of an earlier group in place.
    if (!group?.abbreviation) continue;
    // Replaces the whole badge, so a name or colour of the earlier group cannot mix with the new
    // abbreviation.
    badges.set(client_id ?? '', {
      groupAbbreviation: group.abbreviation,
      ...(group.name && { groupName: group.name }),
      ...(group.color && { groupColor: group.color }),
    });
  }
  return badges;
}

/** The four counts of the console's overview. */
import { isClosed } from '../contracts/contract-changes';
import { type ContractStanding, isActive } from '../contracts/contract-life';
import { isOneOf } from '../core/guards';
import { addDays, dateOnly } from '../days/civil-day';
import { todayLocalKey } from '../text/format-date';
import { coachUserIds } from './coaching-roles';
import { isOpenInvitation } from './open-invitations';

type Text = string | null | undefined;

export interface OverviewInvitationRow {
  readonly id: string;
  readonly status?: Text;
  readonly expires_at?: Text;
  readonly accepted_at?: Text;
}

export interface OverviewContractRow extends ContractStanding {
  readonly id: string;
  readonly client_id?: Text;
  readonly start_date?: Text;
  readonly end_date?: Text;
  readonly deleted_at?: Text;
}

export interface OverviewAssignmentRow {
  readonly client_contract_id?: Text;
  readonly trainer_id?: Text;
  readonly deleted_at?: Text;
}

export interface OverviewRoleRow {
  readonly user_id?: Text;
  readonly role?: Text;
}

interface Coaching {
  readonly contracts: readonly OverviewContractRow[];
  readonly assignments: readonly OverviewAssignmentRow[];
}

export const DEFAULT_EXPIRING_WITHIN_DAYS = 30;

export const isInvitationWaiting = (invitation: OverviewInvitationRow, now: Date): boolean =>
  isOpenInvitation({ ...invitation, status: invitation.status || 'pending' }, now.getTime());

export const countOpenInvitations = (
  invitations: readonly OverviewInvitationRow[],
  now: Date,
): number => invitations.filter((invitation) => isInvitationWaiting(invitation, now)).length;

/** The test for running contracts that end between today and the end of the window, both included. */
export function expiringSoon(today: string, withinDays = DEFAULT_EXPIRING_WITHIN_DAYS) {
  const lastDay = addDays(today, withinDays);
  return (contract: Omit<OverviewContractRow, 'id'>): boolean => {
    const { status, start_date, end_date, deleted_at } = contract;
    const runs = status === 'active' && !deleted_at && (dateOnly(start_date) ?? today) <= today;
    const end = runs ? dateOnly(end_date) : null;
    return end !== null && end >= today && end <= lastDay;
  };
}

export const countExpiringContracts = (
  contracts: readonly OverviewContractRow[],
  now: Date,
  withinDays?: number,
): number => contracts.filter(expiringSoon(todayLocalKey(now), withinDays)).length;

const clientByLiveContract = (contracts: readonly OverviewContractRow[]) =>
  new Map(contracts.filter((row) => !row.deleted_at).map((row) => [row.id, row.client_id]));

/** A contract goes on naming whoever has left the team. While it runs, that is nobody who coaches. */
export const isCoachedBy = (
  contract: ContractStanding,
  trainerId: Text,
  coaches: ReadonlySet<string>,
): boolean => Boolean(trainerId) && (isClosed(contract) || coaches.has(trainerId ?? ''));

/** An earlier contract doesn't look after somebody whose present one is open, whoever it names. */
export function presentContracts<Contract extends OverviewContractRow>(
  contracts: readonly Contract[],
): Contract[] {
  const open = new Set(
    contracts.filter((row) => !row.deleted_at && !isClosed(row)).map(({ client_id }) => client_id),
  );
  return contracts.filter((row) => !isClosed(row) || !open.has(row.client_id));
}

/** Whether its trainers count the client as theirs. An expired one stays until it is closed. */
export const isCurrent = (contract: ContractStanding): boolean =>
  isActive(contract) || isOneOf(['pending', 'paused'], contract.status);

function* presentAssignments({ contracts, assignments, roles }: Omit<OverviewInput, 'now'>) {
  const coaches = coachUserIds(roles);
  yield;
  const byId = new Map(presentContracts(contracts).map((contract) => [contract.id, contract]));
  yield;
  return assignments.filter(({ client_contract_id, trainer_id }) => {
    const contract = byId.get(client_contract_id ?? '');
    return contract !== undefined && isCoachedBy(contract, trainer_id, coaches);
  });
}

/** An assignment names a contract, never a client. The contract's status plays no part. */
export function resolveCoverage({ contracts, assignments }: Coaching) {
  const clientOf = clientByLiveContract(contracts);
  const coveredClientIds = new Set<Text>();
  const activeTrainerIds = new Set<string>();
  for (const { client_contract_id: contractId, trainer_id, deleted_at } of assignments) {
    if (deleted_at || !trainer_id || !contractId || !clientOf.has(contractId)) continue;
    coveredClientIds.add(clientOf.get(contractId));
    activeTrainerIds.add(trainer_id);
  }
  return { coveredClientIds, activeTrainerIds };
}

const distinctExcept = (ids: readonly Text[], except: ReadonlySet<Text>): string[] =>
  [...new Set(ids)].flatMap((id) => (id && !except.has(id) ? [id] : []));

export const findClientsWithoutTrainer = (rows: Coaching): string[] =>
  distinctExcept(
    rows.contracts.map(({ client_id, deleted_at }) => (deleted_at ? null : client_id)),
    resolveCoverage(rows).coveredClientIds,
  );

export const findTrainersWithoutClients = (
  rows: Coaching & { readonly roles: readonly OverviewRoleRow[] },
): string[] =>
  distinctExcept(
    rows.roles.filter(({ role }) => role === 'trainer').map(({ user_id }) => user_id),
    resolveCoverage(rows).activeTrainerIds,
  );

interface OverviewInput extends Coaching {
  readonly roles: readonly OverviewRoleRow[];
  readonly now: Date;
  readonly expiringWithinDays?: number;
}

/**
 * The three counts that the mirror can give; only the server knows the invitations. Between the steps
 * a process that serves windows can attend to them: a large company has thousands of contracts.
 */
export function* adminOverviewSteps(input: OverviewInput) {
  const assignments = yield* presentAssignments(input);
  yield;
  const clientsWithoutTrainer = findClientsWithoutTrainer({ ...input, assignments }).length;
  yield;
  // Somebody whose clients have all left or been handed over has time for new ones.
  const contracts = input.contracts.filter(isCurrent);
  yield;
  const trainersWithoutClients = findTrainersWithoutClients({ ...input, contracts, assignments });
  yield;
  return {
    expiringContracts: countExpiringContracts(input.contracts, input.now, input.expiringWithinDays),
    clientsWithoutTrainer,
    trainersWithoutClients: trainersWithoutClients.length,
  };
}

function finish<Result>(steps: Generator<unknown, Result>): Result {
  for (;;) {
    const { done, value } = steps.next();
    if (done) return value;
  }
}

export const deriveAdminOverview = (input: OverviewInput) => finish(adminOverviewSteps(input));

/** Whom the overview counts as clients without a trainer, and the assignments that it rests on. */
export function findMissingCoaching(input: Omit<OverviewInput, 'now'>) {
  const assignments = finish(presentAssignments(input));
  return {
    assignments,
    clients: new Set(findClientsWithoutTrainer({ ...input, assignments })),
  };
}

export type AdminOverviewCounts = ReturnType<typeof deriveAdminOverview>;

/*
 * Reads a company's contracts, trainer assignments and roles from the mirror, and returns them
 * either packed for the caller or counted for the administration's overview. Contracts and
 * assignments come from one memo, which both exported functions share. They are loaded by
 * generators, whose yields split the work into steps. Roles are read anew at each call and joined
 * to the shared part afterwards.
 */
import { type ContractState, contractEnds, contractStates } from '@shared/contracts/contract-life';
import { groupBy } from '@shared/core/group-by';
import { slices } from '@shared/core/slices';
import { type AdminOverviewCounts, adminOverviewSteps } from '@shared/people/admin-overview';
import { COACHING_ROLES } from '@shared/people/coaching-roles';
import {
  type CompanyCoaching,
  type PackedCompanyCoaching,
  packCoaching,
} from '@shared/people/company-coaching';
import type { RowFields } from '@shared/sdk/table-row';
import { todayLocalKey } from '@shared/text/format-date';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import type { Steps } from '../persistence/reader/read-memo';
import { sessionIdentity } from '../sdk/session-identity';
import { inTurns } from '../sync/in-turns';

type Coaching = Pick<CompanyCoaching, 'contracts' | 'assignments'>;

/**
 * Names the two tables that `loadCoaching` reads.
 */
const memo = mirrorReader.memo<Coaching>('client_contracts', 'client_trainer_assignments');

/**
 * Counts clients, not contracts: a client with many contracts still fills one place.
 */
const CLIENTS_PER_STEP = 1000;

/**
 * The dates of starting, ending and renewal are needed to work out each contract's life.
 * `loadCoaching` then leaves most of them out of its result.
 */
const CONTRACT_FIELDS = [
  ...(['client_id', 'title', 'status', 'start_date', 'end_date', 'started_at'] as const),
  ...(['ended_at', 'renewed_from_id', 'renewed_at', 'created_at', 'updated_at'] as const),
] as const;

/**
 * Here `end_date` is the one worked out by `contractEnds`, not the column of the same name.
 */
interface ContractLife {
  readonly state: ContractState;
  readonly end_date: string | null | undefined;
}

/** A client's contracts stay together, since one may renew another. */
function* livesOf(
  contracts: readonly RowFields<'client_contracts', 'id' | (typeof CONTRACT_FIELDS)[number]>[],
  today: string,
): Steps<ReadonlyMap<string, ContractLife>> {
  const lives = new Map<string, ContractLife>();
  const byClient = [...groupBy(contracts, ({ client_id }) => client_id).values()];
  for (const clients of slices(byClient, CLIENTS_PER_STEP)) {
    yield;
    // Ends and states are worked out from the same slice, which holds whole clients, so a renewal
    // is seen together with the contract it renews.
    const ends = contractEnds(clients.flat());
    for (const [id, state] of contractStates(clients.flat(), today))
      lives.set(id, { state, end_date: ends.get(id) });
  }
  return lives;
}

function* loadCoaching(company_id: string, today: string): Steps<Coaching> {
  const where = { company_id };
  const rows = yield* mirrorReader.inParts('client_contracts', (part) =>
    mirrorReader.fields('client_contracts', CONTRACT_FIELDS, { where, part }),
  );
  const lives = yield* livesOf(rows, today);
  yield;
  // The row's own `end_date` is left out, and the derived one comes in with the state. Without an
  // entry in `lives`, the spread adds neither.
  const contracts = rows.map(({ id, client_id, title, status, start_date, renewed_from_id }) => {
    return { id, client_id, title, status, start_date, renewed_from_id, ...lives.get(id) };
  });
  yield;
  const assignments = yield* mirrorReader.inParts('client_trainer_assignments', (part) =>
    mirrorReader.fields('client_trainer_assignments', ['client_contract_id', 'trainer_id'], {
      where,
      part,
    }),
  );
  return { contracts, assignments };
}

/** The overview and the lists of the administration, which are opened together, share them. */
function readCoaching(company_id: string): Promise<Coaching> {
  // The state of a contract depends on the day, so the date is part of the scope: a result from
  // yesterday isn't reused after midnight. The session's identity keeps results of different
  // sign-ins apart.
  const today = todayLocalKey();
  const scope = JSON.stringify([company_id, today, sessionIdentity()]);
  return memo.readInSteps(scope, Date.now(), () => loadCoaching(company_id, today));
}

/**
 * Without `role` it reads the roles of all kinds, as the packed form needs. The overview asks for
 * the coaching roles only.
 */
const readRoles = (where: { company_id: string; role?: { in: readonly string[] } }) =>
  mirrorReader.fields('user_company_roles', ['user_id', 'role'], { where });

export async function readCompanyCoaching(company_id: string): Promise<PackedCompanyCoaching> {
  const coaching = await readCoaching(company_id);
  return packCoaching({ ...coaching, roles: readRoles({ company_id }) });
}

/** Counted here, since the rows would take longer to reach a page than the counting takes. */
export async function readAdminOverview(company_id: string): Promise<AdminOverviewCounts> {
  const coaching = await readCoaching(company_id);
  const roles = readRoles({ company_id, role: { in: COACHING_ROLES } });
  // The counting runs in turns and may end without a result, which is reported as an error instead
  // of as zero counts.
  const counts = await inTurns(adminOverviewSteps({ ...coaching, roles, now: new Date() }));
  if (!counts) throw new Error('Identity changed');
  return counts;
}

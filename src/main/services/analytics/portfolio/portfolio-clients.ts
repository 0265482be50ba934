/** Whose figures a member of staff sees. A contract counts whatever its status. */
import { contractsInCare } from '@shared/contracts/contract-life';
import { groupBy } from '@shared/core/group-by';
import type { RowFields } from '@shared/sdk/table-row';
import { todayLocalKey } from '@shared/text/format-date';
import type { MirrorReader } from '../../persistence/reader/mirror-reader';
import type { Where } from '../../persistence/reader/query';
import type { ReadMemo } from '../../persistence/reader/read-memo';
import { type SessionIdentity, sessionIdentity } from '../../sdk/session-identity';

const CONTRACT_FIELDS = ['client_id', 'status', 'started_at', 'ended_at'] as const;

export type Contract = RowFields<'client_contracts', 'id' | (typeof CONTRACT_FIELDS)[number]>;

/** The latest start first. A contract that never started comes last. */
export function contractsWhere(reader: MirrorReader, where: Where<'client_contracts'>): Contract[] {
  const contracts = reader.fields('client_contracts', CONTRACT_FIELDS, { where });
  // A missing or unreadable date parses to NaN, which becomes 0 and so sorts behind any start
  // after 1970. Each date is parsed once here instead of at every comparison.
  const startOf = new Map(contracts.map((c) => [c, Date.parse(c.started_at ?? '') || 0]));
  return contracts.sort((a, b) => Number(startOf.get(b)) - Number(startOf.get(a)));
}

/**
 * Held weakly, so that a memo can go together with its reader.
 */
const memos = new WeakMap<MirrorReader, ReadMemo<readonly Contract[]>>();

/** Nearly every report on a company begins with these thousands, which seldom change. */
export function companyContracts(reader: MirrorReader, company_id: string): readonly Contract[] {
  const memo = memos.get(reader) ?? reader.memo('client_contracts');
  memos.set(reader, memo);
  // The identity is part of the key, so contracts read under one sign-in aren't handed out under
  // another.
  const scope = JSON.stringify([company_id, sessionIdentity()]);
  return memo.read(scope, Date.now(), () => contractsWhere(reader, { company_id }));
}

/**
 * A set keeps the order of first appearance, so clients follow the order of their contracts.
 * Contracts without a client are dropped.
 */
export const clientIdsOf = (contracts: readonly Contract[]): string[] => [
  ...new Set(contracts.flatMap(({ client_id }) => client_id || [])),
];

/** Leaves out the clients whom somebody else has taken over under a later contract. */
export function assignedContracts(
  reader: MirrorReader,
  trainerIds: readonly string[],
  company_id: string,
): Contract[] {
  const assignments = reader.fields('client_trainer_assignments', ['client_contract_id'], {
    where: { trainer_id: { in: trainerIds }, company_id },
  });
  // Several assignments may name the same contract, and some may name none.
  const assigned = new Set(
    assignments.flatMap(({ client_contract_id }) => client_contract_id || []),
  );
  const contracts = contractsWhere(reader, { id: { in: [...assigned] }, company_id });
  const lost = handedOver(reader, contracts, assigned, company_id);
  return contracts.filter(({ client_id }) => !lost.has(client_id));
}

/**
 * Picks the clients none of whose contracts in care today is an assigned one. Say a client has
 * contracts A and B, and only A is assigned: if B alone is in care, the client is lost; if A is in
 * care too, they stay.
 */
function handedOver(
  reader: MirrorReader,
  contracts: readonly Contract[],
  assigned: ReadonlySet<unknown>,
  company_id: string,
): ReadonlySet<unknown> {
  const own = new Set(clientIdsOf(contracts));
  // Only a client who also has a contract outside the assigned ones can have been taken over. The
  // memoized list answers that cheaply, and the full rows are read for these few alone.
  const shared = clientIdsOf(
    companyContracts(reader, company_id).filter(
      ({ id, client_id }) => !assigned.has(id) && own.has(client_id ?? ''),
    ),
  );
  if (shared.length === 0) return new Set();
  const where = { client_id: { in: shared }, company_id };
  const today = todayLocalKey();
  return new Set(
    [...groupBy(reader.rows('client_contracts', { where }), ({ client_id }) => client_id)]
      .filter(([, theirs]) => !contractsInCare(theirs, today).some(({ id }) => assigned.has(id)))
      .map(([client]) => client),
  );
}

/**
 * The trainers are looked up together, so a client who passes from one of them to another stays
 * with the team as long as the contract in care is assigned to either.
 */
function teamContracts(reader: MirrorReader, manager_id: string, company_id: string) {
  const team = reader.rows('manager_trainer_assignments', { where: { manager_id, company_id } });
  const trainerIds = team.flatMap(({ trainer_id }) => trainer_id || []);
  return assignedContracts(reader, trainerIds, company_id);
}

const SCOPE_MISMATCH = 'Analytics portfolio scope does not match the signed-in account';

/** The signed-in member's own portfolio: what the most senior role leads, and whom they coach. */
export function resolvePortfolioClientIds(
  reader: MirrorReader,
  { userId, companyId, roles }: SessionIdentity,
): string[] {
  if (!userId || !companyId) throw new Error(SCOPE_MISMATCH);
  // The most senior role decides: an owner or admin gets the clients of all the company's
  // contracts, and assignments play no part.
  if (roles.includes('owner') || roles.includes('admin')) {
    return clientIdsOf(companyContracts(reader, companyId));
  }
  const led = roles.includes('manager') ? teamContracts(reader, userId, companyId) : [];
  // A manager's own clients are added to the team's. Whoever is in both appears once, at the
  // earlier place.
  if (roles.includes('manager') || roles.includes('trainer'))
    return clientIdsOf([...led, ...assignedContracts(reader, [userId], companyId)]);
  throw new Error('Analytics portfolio requires a staff role');
}

export interface PortfolioSubject {
  /**
   * With the scope 'manager-team' this is the manager whose team is meant.
   */
  readonly trainerId: string;
  readonly companyId: string;
  /** Without it, the signed-in member gets the portfolio of their role. */
  readonly portfolioScope?: 'trainer' | 'manager-team';
}

export function portfolioClientIds(
  reader: MirrorReader,
  viewer: SessionIdentity,
  { trainerId, companyId, portfolioScope }: PortfolioSubject,
): string[] {
  if (companyId !== viewer.companyId) throw new Error(SCOPE_MISMATCH);
  // An explicit scope takes precedence over the role: an owner who asks for their own 'trainer'
  // portfolio gets only the clients assigned to them.
  if (!portfolioScope && trainerId === viewer.userId) {
    return resolvePortfolioClientIds(reader, viewer);
  }
  return clientIdsOf(
    portfolioScope === 'manager-team'
      ? teamContracts(reader, trainerId, companyId)
      : assignedContracts(reader, [trainerId], companyId),
  );
}

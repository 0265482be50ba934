/**
 * Which contract binds a client on which days. The status alone doesn't tell: it doesn't follow the
 * calendar, and a contract that was renewed ahead of time is archived while it still runs.
 */
import { addDays, dateOnly, earlierDay, toDayKey } from '../days/civil-day';
import { coversDay, type DayTerm, hasEnded, overlap } from '../days/day-term';
import type { RowFields } from '../sdk/table-row';

export type ContractFields = RowFields<
  'client_contracts',
  | 'id'
  | 'status'
  | 'start_date'
  | 'end_date'
  | 'auto_renew'
  | 'started_at'
  | 'ended_at'
  | 'renewed_from_id'
  | 'renewed_at'
  | 'created_at'
  | 'updated_at'
  | 'deleted_at'
>;

/** By the contract's id. Null is a contract that never binds. */
export type ContractTerms = ReadonlyMap<unknown, DayTerm | null>;

/** By the id of the contract that was renewed. */
type Renewals = ReadonlyMap<unknown, ContractFields>;

const isOpen = ({ status }: ContractFields) => status === 'active' || status === 'paused';

const firstDayOf = (contract: ContractFields): string | null =>
  dateOnly(contract.start_date) ?? toDayKey(contract.started_at);

const startOf = (contract: ContractFields): string => firstDayOf(contract) ?? '';

/** By their start; those without one come last. */
export const latestFirst = (a: ContractFields, b: ContractFields): number =>
  startOf(b).localeCompare(startOf(a));

function renewalsOf(contracts: readonly ContractFields[]): Renewals {
  const byId = new Map(contracts.map((contract) => [contract.id, contract]));
  return new Map(
    contracts
      .filter(({ deleted_at }) => !deleted_at)
      .map((contract) => [contract.renewed_from_id ?? '', contract] as const)
      // Each begins later than what it renews, so that no chain is endless.
      .filter(([id, contract]) => {
        const renewed = byId.get(id);
        return renewed && startOf(contract) > startOf(renewed);
      }),
  );
}

/** Renewing stores the end of one contract and the beginning of the next in the same moment. */
const RENEWING_MS = 60_000;

const renewedAt = ({ renewed_at, created_at }: ContractFields) => renewed_at ?? created_at;

/**
 * Whether somebody has ended a contract that its renewal alone would let run until it begins. Renewing
 * archives; whatever is closed in another way was closed by somebody.
 */
const isClosedApart = ({ status, ended_at }: ContractFields, renewal: ContractFields): boolean =>
  status !== 'archived' ||
  Math.abs(Date.parse(ended_at ?? '') - Date.parse(renewedAt(renewal) ?? '')) > RENEWING_MS;

/** Whether nobody has ended it. Renewing archives it, and then it stands while its renewal does. */
function stands(contract: ContractFields, renewals: Renewals): boolean {
  if (isOpen(contract) || contract.status === 'pending') return true;
  const renewal = renewals.get(contract.id);
  return !!renewal && !isClosedApart(contract, renewal) && stands(renewal, renewals);
}

/** The day on which it was closed, whatever its end date says. */
function closingDay(contract: ContractFields, renewals: Renewals): string | null {
  // An open one may keep the day on which its end had passed before somebody else prolonged it.
  const endedOn = isOpen(contract) ? null : toDayKey(contract.ended_at);
  const renewal = renewals.get(contract.id);
  if (!renewal) {
    // One that was closed without a record of the day ended with its last change at the latest.
    return endedOn ?? (isOpen(contract) ? null : toDayKey(contract.updated_at));
  }
  const replacedOn = addDays(startOf(renewal), -1);
  const calledOffOn = closingDay(renewal, renewals);
  const hasReplaced = !calledOffOn || calledOffOn > replacedOn;
  if (endedOn && isClosedApart(contract, renewal))
    return hasReplaced ? earlierDay(endedOn, replacedOn) : endedOn;
  if (hasReplaced) return replacedOn;
  // Archived by its renewal, it ends with that, unless it was opened again.
  return isOpen(contract) ? null : calledOffOn;
}

/**
 * Whether nobody knows when it ended: it was closed without a record of the day, before the agreed end.
 * Its last change bounds the days on which it bound, but may have come years later.
 */
function isUndated(contract: ContractFields, renewals: Renewals): boolean {
  const { id, status, ended_at, end_date, updated_at } = contract;
  if (ended_at || isOpen(contract) || status === 'pending' || renewals.has(id)) return false;
  const [end, changed] = [dateOnly(end_date), toDayKey(updated_at)];
  return !end || !changed || end > changed;
}

function termOf(contract: ContractFields, renewals: Renewals, today: string): DayTerm | null {
  if (contract.deleted_at) return null;
  const agreed = { from: firstDayOf(contract), to: dateOnly(contract.end_date) };
  // What is prepared for a client is planned, but nothing is due before the contract is active.
  if (contract.status === 'pending') {
    return overlap(agreed, { from: addDays(today, 1), to: null });
  }
  return overlap(agreed, { from: null, to: closingDay(contract, renewals) });
}

/** The days on which each contract binds. Expects all contracts of a client, for the renewals. */
export function contractTerms(contracts: readonly ContractFields[], today: string): ContractTerms {
  const renewals = renewalsOf(contracts);
  return new Map(contracts.map((contract) => [contract.id, termOf(contract, renewals, today)]));
}

/** Those under which the client is coached or will be. A renewed one is left out once it is over. */
export function openContracts<Contract extends ContractFields>(
  contracts: readonly Contract[],
  today: string,
): Contract[] {
  const renewals = renewalsOf(contracts);
  const terms = contractTerms(contracts, today);
  return contracts.filter(
    (contract) =>
      stands(contract, renewals) &&
      (contract.status !== 'archived' || !hasEnded(terms.get(contract.id), today)),
  );
}

/**
 * The days on which each contract makes a client of somebody. Whoever is let go today is no client any
 * more, while what the contract asked for today still stands.
 */
export function clientTerms(contracts: readonly ContractFields[], today: string): ContractTerms {
  const open = new Set<unknown>(openContracts(contracts, today).map(({ id }) => id));
  const renewals = renewalsOf(contracts);
  const undated = new Set<unknown>(
    contracts.filter((contract) => isUndated(contract, renewals)).map(({ id }) => id),
  );
  const untilNow = { from: null, to: addDays(today, -1) };
  return new Map(
    [...contractTerms(contracts, today)]
      .filter(([id]) => !undated.has(id))
      .map(([id, term]) => [id, open.has(id) ? term : overlap(term, untilNow)]),
  );
}

/**
 * The contracts whose trainers look after the client: the open ones, else the latest. Whoever is
 * assigned to an earlier one alone has handed the client over.
 */
export function contractsInCare<Contract extends ContractFields>(
  contracts: readonly Contract[],
  today: string,
): Contract[] {
  const open = openContracts(contracts, today);
  const terms = contractTerms(contracts, today);
  const isRunning = open.some(({ id }) => coversDay(terms.get(id) ?? null, today));
  if (isRunning) return open.filter(({ id }) => !hasEnded(terms.get(id), today));
  if (open.length > 0) return open;
  return [...contracts].sort(latestFirst).slice(0, 1);
}

/** The contracts under which a client is coached on that day, the latest start first. */
export function contractsInForce<Contract extends ContractFields>(
  contracts: readonly Contract[],
  today: string,
): Contract[] {
  const terms = clientTerms(contracts, today);
  return contracts.filter(({ id }) => coversDay(terms.get(id) ?? null, today)).sort(latestFirst);
}

/** The last two are never stored. */
export type ContractState = ContractFields['status'] | 'upcoming' | 'expired';

export interface ContractStanding {
  readonly status?: string | null | undefined;
  /** What the status is called on a screen. */
  readonly state?: string | null | undefined;
}

/**
 * What the state of each contract is called, on every screen. Renewing archives one that may run for
 * weeks yet, and one whose end has passed stays active or paused until somebody closes or renews it.
 * One whose renewal was taken back, and then wasn't, has been renewed all the same.
 */
export function contractStates(
  contracts: readonly ContractFields[],
  today: string,
): ReadonlyMap<string, ContractState> {
  const terms = contractTerms(contracts, today);
  const current = clientTerms(contracts, today);
  const renewals = renewalsOf(contracts);
  const stateOf = (contract: ContractFields): ContractState => {
    const { id, status } = contract;
    const term = current.get(id) ?? null;
    if (status !== 'pending' && (term?.from ?? '') > today) return 'upcoming';
    if (status === 'archived' && coversDay(term, today)) return 'active';
    if (!isOpen(contract) || !hasEnded(terms.get(id), today)) return status;
    const renewal = renewals.get(id);
    return renewal && isOpen(renewal) ? 'archived' : 'expired';
  };
  return new Map(contracts.map((contract) => [contract.id, stateOf(contract)]));
}

/** Stored as active, or still running although its renewal has archived it. */
export const isActive = ({ status, state }: ContractStanding): boolean =>
  status === 'active' || state === 'active';

export function activeContracts<Contract extends ContractFields>(
  contracts: readonly Contract[],
  today: string,
): Contract[] {
  const states = contractStates(contracts, today);
  return contracts.filter(
    ({ id, status, deleted_at }) => !deleted_at && isActive({ status, state: states.get(id) }),
  );
}

/**
 * The last day of each contract: the agreed one, unless it was closed or replaced before that. Null
 * while none is known.
 */
export function contractEnds(
  contracts: readonly ContractFields[],
): ReadonlyMap<string, string | null> {
  const renewals = renewalsOf(contracts);
  const endOf = (contract: ContractFields) => {
    if (isUndated(contract, renewals)) return null;
    const agreed = dateOnly(contract.end_date);
    const closedOn = contract.status === 'pending' ? null : closingDay(contract, renewals);
    return agreed && closedOn ? earlierDay(agreed, closedOn) : (agreed ?? closedOn);
  };
  return new Map(contracts.map((contract) => [contract.id, endOf(contract)]));
}

/** The contract that a client's screens work with. A stored choice wins, whatever its status. */
export function selectClientContract<Contract extends ContractFields>(
  contracts: readonly Contract[],
  today: string,
  selectedId?: string | null,
): Contract | null {
  const live = contracts.filter((contract) => !contract.deleted_at);
  const active = live.filter((contract) => contract.status === 'active');
  const [upcoming] = active
    .filter((contract) => startOf(contract) > today)
    .sort((a, b) => startOf(a).localeCompare(startOf(b)));
  return (
    live.find((contract) => contract.id === selectedId) ??
    contractsInForce(live, today)[0] ??
    upcoming ??
    active[0] ??
    live.find((contract) => contract.status === 'pending') ??
    live[0] ??
    null
  );
}

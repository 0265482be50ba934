import { isClosed } from '@shared/contracts/contract-changes';
import {
  type ContractFields,
  contractEnds,
  contractStates,
  contractTerms,
} from '@shared/contracts/contract-life';
import { addDays, dateOnly, daysBetween, earlierDay } from '@shared/days/civil-day';
import { type Caller, holdsOne } from '../people/caller';
import { Team } from '../reports/team';
import type { ServerParts } from '../route-family';
import type { Row } from '../tables/stored-table';

const DEFAULT_DAYS = 365;

/** The days without a contract between two; null when that is unknown. */
export function gapDays(earlier: Row | undefined, later: Row | undefined): number | null {
  const [end, start] = [dateOnly(earlier?.end_date), dateOnly(later?.start_date)];
  return end && start ? Math.max(0, daysBetween(end, start) - 1) : null;
}

/**
 * The contracts that ended in the query's range, each with its last day and the one that renewed it:
 * those that the caller may read, and for a manager, as in all reports, only those of the own trainers.
 */
export function endedContracts(
  { database, access, reach }: ServerParts,
  caller: Caller,
  query: URLSearchParams,
) {
  reach.assert(caller, 'view', 'client_contracts');
  const today = database.clock.today();
  const from = query.get('from') ?? (query.has('all_time') ? '' : addDays(today, -DEFAULT_DAYS));
  const to = earlierDay(query.get('to') ?? today, today);
  // Every write was checked against the catalogue.
  const readable = database.find(
    'client_contracts',
    access.reader(caller, 'client_contracts'),
  ) as (Row & ContractFields)[];
  const states = contractStates(readable, today);
  const ends = contractEnds(readable);
  // One that was called off before it began has neither ended nor renewed anything.
  const terms = contractTerms(readable, today);
  const contracts = readable.filter(({ id }) => terms.get(id) !== null);
  const team = holdsOne(caller.roles, ['manager']) ? new Team(database, caller) : undefined;
  const renewals = new Map<unknown, Row>(
    contracts.map((contract) => [contract.renewed_from_id, contract]),
  );
  return contracts
    .filter(({ client_id }) => !team || team.covers(team.trainerOf(client_id)))
    .filter(({ id }) => isClosed({ status: states.get(id) }))
    .map((contract): Row => ({ ...contract, end_date: ends.get(contract.id) }))
    .filter(({ end_date }) => end_date && String(end_date) >= from && String(end_date) <= to)
    .map((ended) => ({ ended, renewal: renewals.get(ended.id) }));
}

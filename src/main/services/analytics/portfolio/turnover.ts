import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { roundTo } from '@shared/core/numbers';
import { addDays, dateOnly, toDayKey } from '@shared/days/civil-day';
import type { RowFields } from '@shared/sdk/table-row';

export type ContractTerm = RowFields<
  'client_contracts',
  'status' | 'start_date' | 'end_date' | 'started_at' | 'ended_at' | 'updated_at'
>;

const firstDayOf = (contract: ContractTerm) =>
  contract.status === 'pending'
    ? null
    : (dateOnly(contract.start_date) ?? toDayKey(contract.started_at) ?? '');

/** A contract that was closed without an end on record ended with its last change at the latest. */
function lastDayOf({ status, end_date, ended_at, updated_at }: ContractTerm): string | undefined {
  const isOpen = status === 'active' || status === 'paused';
  const closedOn = toDayKey(ended_at ?? (isOpen ? null : updated_at));
  return [closedOn, dateOnly(end_date)].flatMap((day) => day ?? []).sort()[0];
}

/** The days for which a contract binds its client. */
export interface Term {
  /** Null while the contract is pending. */
  readonly first: string | null;
  readonly last?: string;
}

export const termOf = (contract: ContractTerm): Term => ({
  first: firstDayOf(contract),
  last: lastDayOf(contract),
});

const hasBegun = ({ first }: Term, day: string) => first !== null && first <= day;

const runsOn = (term: Term, day: string) => hasBegun(term, day) && day <= (term.last ?? day);

/** Who came and who left in the last 30 days. A client who renews does neither. */
export function turnover(
  clients: readonly (readonly Term[])[],
  today: string,
): Pick<PortfolioMetrics['overview'], 'newClients30d' | 'churnRate' | 'retentionRate'> {
  const then = addDays(today, -30);
  const hadBegun = (own: readonly Term[], day: string) => own.some((c) => hasBegun(c, day));
  const earlier = clients.filter((own) => own.some((contract) => runsOn(contract, then)));
  // A follow-up contract that hasn't started yet keeps the client, too.
  const gone = earlier.filter((own) =>
    own.every((c) => c.first !== null && (c.last ?? today) < today),
  );
  const churn = earlier.length && (100 * gone.length) / earlier.length;
  return {
    newClients30d: clients.filter((own) => hadBegun(own, today) && !hadBegun(own, then)).length,
    churnRate: roundTo(churn, 1),
    retentionRate: roundTo(100 - churn),
  };
}

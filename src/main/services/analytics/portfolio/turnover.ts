import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { groupBy } from '@shared/core/group-by';
import { roundTo } from '@shared/core/numbers';
import { addDays, dateOnly, toDayKey } from '@shared/days/civil-day';
import type { RowFields } from '@shared/sdk/table-row';

export type ContractTerm = RowFields<
  'client_contracts',
  'client_id' | 'status' | 'start_date' | 'end_date' | 'started_at' | 'ended_at' | 'updated_at'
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

const hasBegun = (contract: ContractTerm, day: string) => (firstDayOf(contract) ?? '9999') <= day;

const runsOn = (contract: ContractTerm, day: string) =>
  hasBegun(contract, day) && day <= (lastDayOf(contract) ?? day);

/** Who came and who left in the last 30 days. A client who renews does neither. */
export function turnover(
  contracts: readonly ContractTerm[],
  today: string,
): Pick<PortfolioMetrics['overview'], 'newClients30d' | 'churnRate' | 'retentionRate'> {
  const then = addDays(today, -30);
  const clients = [...groupBy(contracts, ({ client_id }) => client_id).values()];
  const hadBegun = (own: ContractTerm[], day: string) => own.some((c) => hasBegun(c, day));
  const earlier = clients.filter((own) => own.some((contract) => runsOn(contract, then)));
  // A follow-up contract that hasn't started yet keeps the client, too.
  const gone = earlier.filter((own) =>
    own.every((c) => c.status !== 'pending' && (lastDayOf(c) ?? today) < today),
  );
  const churn = earlier.length && (100 * gone.length) / earlier.length;
  return {
    newClients30d: clients.filter((own) => hadBegun(own, today) && !hadBegun(own, then)).length,
    churnRate: roundTo(churn, 1),
    retentionRate: roundTo(100 - churn),
  };
}

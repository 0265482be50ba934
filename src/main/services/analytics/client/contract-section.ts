import type { ContractAnalytics } from '@shared/analytics/client-analytics';
import {
  type ContractFields,
  contractHistory,
  contractsInForce,
  contractTerms,
  upcomingStarts,
} from '@shared/contracts/contract-life';
import { dateOnly, daysBetween, laterDay, utcMidnight } from '@shared/days/civil-day';
import type { RowFields } from '@shared/sdk/table-row';

/** The one that the client's screens work with comes first. */
type Contracts = readonly (ContractFields & RowFields<'client_contracts', 'auto_renew'>)[];

function statusOn(contracts: Contracts, today: string): ContractAnalytics['status'] {
  const [contract] = contracts;
  if (!contract) return 'none';
  const { id, status } = contract;
  if (status === 'paused' || status === 'pending') return status;
  if (contractsInForce(contracts, today).includes(contract)) return 'active';
  return status === 'active' && upcomingStarts(contracts, today).has(id) ? 'pending' : 'expired';
}

/** The last day for which the client is bound, renewals included; null while that is open. */
export function lastContractDay(contracts: Contracts, today: string): string | null {
  const terms = contractTerms(contracts, today);
  const days = contractHistory(contracts, contracts[0]?.id ?? '').flatMap((id) => {
    const term = terms.get(id);
    return term ? [term.to] : [];
  });
  return days.reduce((last, day) => last && day && laterDay(last, day), days[0] ?? null);
}

export function computeContractAnalytics(contracts: Contracts, today: string): ContractAnalytics {
  const start = dateOnly(contracts[0]?.start_date);
  const end = lastContractDay(contracts, today);
  return {
    status: statusOn(contracts, today),
    startDate: start && utcMidnight(start).toISOString(),
    ...(end && { endDate: utcMidnight(end).toISOString(), daysRemaining: daysBetween(today, end) }),
    daysActive: start ? Math.max(0, daysBetween(start, today)) : 0,
    autoRenew: contracts[0]?.auto_renew === true,
  };
}

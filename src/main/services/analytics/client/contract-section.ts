import type { ContractAnalytics } from '@shared/analytics/client-analytics';
import {
  type ContractFields,
  contractHistory,
  contractsInForce,
  contractTerms,
  openContracts,
  selectClientContract,
  upcomingStarts,
} from '@shared/contracts/contract-life';
import { dateOnly, daysBetween, laterDay, utcMidnight } from '@shared/days/civil-day';
import type { RowFields } from '@shared/sdk/table-row';

type Contracts = readonly (ContractFields & RowFields<'client_contracts', 'auto_renew'>)[];

/** The one that the client's screens work with on that day comes first. */
export function selectedFirst<Contract extends ContractFields>(
  contracts: readonly Contract[],
  today: string,
): readonly Contract[] {
  const selected = selectClientContract(contracts, today);
  return selected ? [selected, ...contracts.filter((contract) => contract !== selected)] : [];
}

function contractStatus(
  contracts: readonly ContractFields[],
  today: string,
): ContractAnalytics['status'] {
  const [contract] = selectedFirst(contracts, today);
  if (!contract) return 'none';
  const { id, status } = contract;
  if (status === 'paused' || status === 'pending') return status;
  if (contractsInForce(contracts, today).includes(contract)) return 'active';
  return status === 'active' && upcomingStarts(contracts, today).has(id) ? 'pending' : 'expired';
}

/** The last day for which the client is bound, renewals included; null while that is open. */
export function lastContractDay(contracts: Contracts, today: string): string | null {
  const terms = contractTerms(contracts, today);
  const [selected] = selectedFirst(contracts, today);
  const days = contractHistory(contracts, selected?.id ?? '').flatMap((id) => {
    const term = terms.get(id);
    return term ? [term.to] : [];
  });
  return days.reduce((last, day) => last && day && laterDay(last, day), days[0] ?? null);
}

export function computeContractAnalytics(contracts: Contracts, today: string): ContractAnalytics {
  const [selected] = selectedFirst(contracts, today);
  const start = dateOnly(selected?.start_date);
  const end = lastContractDay(contracts, today);
  return {
    status: contractStatus(contracts, today),
    startDate: start && utcMidnight(start).toISOString(),
    ...(end && { endDate: utcMidnight(end).toISOString(), daysRemaining: daysBetween(today, end) }),
    daysActive: start ? Math.max(0, daysBetween(start, today)) : 0,
    isOpen: openContracts(contracts, today).length > 0,
    autoRenew: selected?.auto_renew === true,
  };
}

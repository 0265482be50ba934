/*
 * Picks the contract that represents a client on a given day and derives the contract part of the
 * analytics from it. State, start and renewal come from that one contract, whereas the end and the
 * open flag are taken over all contracts, so a follow-up contract extends the days remaining.
 */
import type { ContractAnalytics } from '@shared/analytics/client-analytics';
import {
  type ContractFields,
  type ContractState,
  contractEnds,
  contractStates,
  contractTerms,
  latestFirst,
  openContracts,
  selectClientContract,
} from '@shared/contracts/contract-life';
import { isOneOf } from '@shared/core/guards';
import { dateOnly, daysBetween, laterDay, utcMidnight } from '@shared/days/civil-day';

type Contracts = readonly ContractFields[];

/** The one that the client's screens work with on that day comes first. */
export function selectedFirst<Contract extends ContractFields>(
  contracts: readonly Contract[],
  today: string,
): readonly Contract[] {
  // Sorts a copy, so the caller's array keeps its order, and so do the contracts behind the
  // selected one. If none is selected the result is empty, even when contracts were passed in.
  const selected = selectClientContract(contracts.toSorted(latestFirst), today);
  return selected ? [selected, ...contracts.filter((contract) => contract !== selected)] : [];
}

function statusOf(state: ContractState): ContractAnalytics['status'] {
  if (state === 'upcoming') return 'pending';
  return isOneOf(['active', 'paused', 'pending'], state) ? state : 'expired';
}

/**
 * The last day for which the client is bound; null while that is open. What follows counts whether it
 * was made by renewing or as a contract of its own.
 */
export function lastContractDay(contracts: Contracts, today: string): string | null {
  const terms = contractTerms(contracts, today);
  const open = openContracts(contracts, today);
  const ends = contractEnds(contracts);
  const days = (open.length > 0 ? open : contracts).flatMap(({ id }) =>
    terms.get(id) ? [ends.get(id) ?? null] : [],
  );
  // One open end makes the whole result null, as either operand being null ends the chain. Ends of
  // 2026-03-31 and 2026-06-30 give the latter; with no days at all the seed is null.
  return days.reduce((last, day) => last && day && laterDay(last, day), days[0] ?? null);
}

export function computeContractAnalytics(contracts: Contracts, today: string): ContractAnalytics {
  const [selected] = selectedFirst(contracts, today);
  const state = contractStates(contracts, today).get(selected?.id ?? '');
  const start = dateOnly(selected?.start_date);
  const end = lastContractDay(contracts, today);
  return {
    status: selected ? statusOf(state) : 'none',
    state,
    startDate: start && utcMidnight(start).toISOString(),
    ...(end && { endDate: utcMidnight(end).toISOString(), daysRemaining: daysBetween(today, end) }),
    daysActive: start ? Math.max(0, daysBetween(start, today)) : 0,
    isOpen: openContracts(contracts, today).length > 0,
    autoRenew: selected?.auto_renew === true,
  };
}

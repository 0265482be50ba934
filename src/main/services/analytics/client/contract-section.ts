import type { ContractAnalytics } from '@shared/analytics/client-analytics';
import { dateOnly, daysBetween, utcMidnight } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';

type Contract = TableRow<'client_contracts'>;

/** The stored status doesn't follow the calendar by itself. */
function statusOn(
  { status, start_date, end_date }: Contract,
  today: string,
): ContractAnalytics['status'] {
  if (status === 'paused' || status === 'pending') return status;
  if (status !== 'active') return 'expired';
  if ((dateOnly(start_date) ?? today) > today) return 'pending';
  return (dateOnly(end_date) ?? today) >= today ? 'active' : 'expired';
}

export function computeContractAnalytics(
  contract: Contract | undefined,
  today: string,
): ContractAnalytics {
  if (!contract) return { status: 'none', startDate: null, daysActive: 0, autoRenew: false };
  const [start, end] = [dateOnly(contract.start_date), dateOnly(contract.end_date)];
  return {
    status: statusOn(contract, today),
    startDate: start && utcMidnight(start).toISOString(),
    ...(end && { endDate: utcMidnight(end).toISOString(), daysRemaining: daysBetween(today, end) }),
    daysActive: start ? Math.max(0, daysBetween(start, today)) : 0,
    autoRenew: contract.auto_renew === true,
  };
}

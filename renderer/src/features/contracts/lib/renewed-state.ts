import { contractStates } from '@shared/contracts/contract-life';
import { CONTRACT_STATUSES } from '@shared/contracts/contract-status';
import type { RenewalRow } from '@shared/contracts/renewal-rows';
import { isOneOf } from '@shared/core/guards';

/** What the state of a renewed contract is called today. The report has the stored word. */
export function renewedState(row: RenewalRow, today: string): string | undefined | null {
  const { parent_contract_id: id = '', parent_status: status, end_date } = row;
  if (!isOneOf(CONTRACT_STATUSES, status)) return status;
  const { child_contract_id: renewalId, child_start_date: start_date } = row;
  // Renewed ahead of time, it is archived while it runs.
  const renewal = { status: 'active', start_date, renewed_from_id: id } as const;
  const contracts = [
    { id, status, end_date },
    ...(renewalId ? [{ id: renewalId, ...renewal }] : []),
  ];
  return contractStates(contracts, today).get(id);
}

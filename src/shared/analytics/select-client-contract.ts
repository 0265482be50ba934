/*
 * Picks one contract from a client's list by falling through ever weaker matches, with deleted
 * ones removed first. Days are compared as day keys, so `today` must be one as well.
 */
import { dateOnly } from '../days/civil-day';
import type { RowFields } from '../sdk/table-row';

type ContractFields = RowFields<
  'client_contracts',
  'id' | 'status' | 'start_date' | 'end_date' | 'deleted_at'
>;

/**
 * An empty string sorts before any day, so a contract without a start counts as begun.
 */
const startOf = (contract: ContractFields): string => dateOnly(contract.start_date) ?? '';

/** The contract that a client's screens work with. A stored choice wins, whatever its status. */
export function selectClientContract<Contract extends ContractFields>(
  contracts: readonly Contract[],
  today: string,
  selectedId?: string | null,
): Contract | null {
  const live = contracts.filter((contract) => !contract.deleted_at);
  const active = live.filter((contract) => contract.status === 'active');
  // Both ends count, a missing end is open, and the latest start wins.
  const [inForce] = active
    .filter(
      (contract) => startOf(contract) <= today && (dateOnly(contract.end_date) ?? today) >= today,
    )
    .sort((a, b) => startOf(b).localeCompare(startOf(a)));
  const [upcoming] = active
    .filter((contract) => startOf(contract) > today)
    .sort((a, b) => startOf(a).localeCompare(startOf(b)));
  // An unknown or deleted `selectedId` finds nothing and falls through to the rest.
  return (
    live.find((contract) => contract.id === selectedId) ??
    inForce ??
    upcoming ??
    active[0] ??
    live.find((contract) => contract.status === 'pending') ??
    live[0] ??
    null
  );
}

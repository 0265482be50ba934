import { isClosed } from '@shared/contracts/contract-changes';
import type { ContractState } from '@shared/contracts/contract-life';
import type { ClientContract } from '@/lib/contract-name';

type States = ReadonlyMap<string, ContractState>;

/** Whether it was closed before its first day. */
export const isCalledOff = ({ id, ended_at, start_date }: ClientContract, states: States) =>
  isClosed({ state: states.get(id) }) && !!ended_at && ended_at < (start_date ?? '');

/**
 * A contract is renewed once. One that was called off is taken up again by its status instead. Expects
 * all contracts of the client.
 */
export const isRenewable = (
  contract: ClientContract,
  contracts: readonly ClientContract[],
  states: States,
) =>
  contract.status !== 'archived' &&
  !contracts.some(({ renewed_from_id }) => renewed_from_id === contract.id) &&
  !isCalledOff(contract, states);

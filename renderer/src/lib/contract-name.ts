/*
 * Builds the texts that name a contract on screen. `contractLabel` starts with the result of
 * `contractName`, then adds the start date and the state, leaving out whichever the contract
 * lacks.
 */
import type { ContractState } from '@shared/contracts/contract-life';
import type { TableRow } from '@shared/sdk/table-row';
import type { TFunction } from 'i18next';
import { enumLabel } from './enum-label';
import { formatCalendarDate } from './format';

export type ClientContract = TableRow<'client_contracts'>;

/**
 * `||` rather than `??`, so that an empty title also gives way to the number, and an empty number
 * to the translated fallback.
 */
export const contractName = (
  t: TFunction,
  { title, contract_number }: Pick<ClientContract, 'title' | 'contract_number'>,
): string => title || contract_number || t('clients.contract.titleFallback');

/** For a choice among a client's contracts, where a renewal has the name of its predecessor. */
export const contractLabel = (
  t: TFunction,
  contract: Omit<ClientContract, 'status'> & { readonly status?: string | null | undefined },
  states: ReadonlyMap<string, ContractState>,
): string =>
  [
    contractName(t, contract),
    contract.start_date && `(${formatCalendarDate(contract.start_date)})`,
    contract.status && `/ ${enumLabel(t, 'contractStatus', states.get(contract.id))}`,
  ]
    .filter(Boolean)
    .join(' ');

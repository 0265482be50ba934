/*
 * Names a contract by its title, else its number, else a translated fallback, passing over empty
 * strings too.
 */
import type { TableRow } from '@shared/sdk/table-row';
import type { TFunction } from 'i18next';

export type ClientContract = TableRow<'client_contracts'>;

export const contractName = (t: TFunction, { title, contract_number }: ClientContract): string =>
  title || contract_number || t('clients.contract.titleFallback');

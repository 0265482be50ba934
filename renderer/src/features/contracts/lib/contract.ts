/*
 * Gives a row of the `client_contracts` table a short name.
 */
import type { TableRow } from '@shared/sdk/table-row';

export type Contract = TableRow<'client_contracts'>;

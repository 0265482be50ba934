import type { TableRow } from '@shared/sdk/table-row';

export type Contract = TableRow<'client_contracts'>;

export const CONTRACT_STATUSES = [
  'active',
  'pending',
  'inactive',
  'terminated',
  'archived',
] as const;

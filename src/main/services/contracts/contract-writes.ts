import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { applySyncRowsOrPull, flushFirst } from '../sync/server-commands';

const CONTRACT_TABLES = [
  'client_contracts',
  'client_trainer_assignments',
  'custom_field_values',
  'client_goals',
] as const;

export const CONTRACTS_STILL_SYNCING = 'Contract changes are still syncing. Please try again.';

/** Runs a contract write on the server, and resolves once the mirror holds its result. */
export async function contractWrite(
  operation: () => Promise<unknown>,
  { flush = false } = {},
): Promise<UnknownRecord> {
  if (flush) await flushFirst(CONTRACT_TABLES, CONTRACTS_STILL_SYNCING);
  const response = await operation();
  await applySyncRowsOrPull(response, CONTRACT_TABLES);
  // Rows reach the windows only through the mirror and its health admission.
  const { sync_rows: _, ...result } = asRecord(response);
  return result;
}

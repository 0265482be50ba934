import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { broadcast } from '../broadcast';
import type { CapturedIdentity } from '../sdk/identity-guard';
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
  account: CapturedIdentity,
  operation: () => Promise<unknown>,
  { flush = false } = {},
): Promise<UnknownRecord> {
  if (flush) await flushFirst(CONTRACT_TABLES, account, CONTRACTS_STILL_SYNCING);
  const response = await operation();
  account.assertSame();
  await applySyncRowsOrPull(response, CONTRACT_TABLES);
  // Rows reach the windows only through the mirror and its health admission.
  const { sync_rows: _, ...result } = asRecord(response);
  return result;
}

/** Templates aren't mirrored, so the windows are told to refetch them. */
export async function contractTemplateWrite<T>(
  account: CapturedIdentity,
  operation: () => Promise<T>,
): Promise<T> {
  const result = await operation();
  account.assertSame();
  const { userId: actor, companyId: company } = account;
  if (actor && company) broadcast('onTemplateFoldersChanged', { actor, company, kind: 'contract' });
  return result;
}

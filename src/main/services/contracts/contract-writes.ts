import { renewalTakenBack } from '@shared/contracts/contract-life';
import type { V2RenewContractRequest } from '@shared/contracts/contract-types';
import { derivedId } from '@shared/core/derived-id';
import { asRecord, type UnknownRecord } from '@shared/core/guards';
import { todayLocalKey } from '@shared/text/format-date';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { mainSdkService } from '../sdk/main-sdk-service';
import { serverNow } from '../server-clock';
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

/** A contract has one renewal: one that was taken back is opened again, with the new terms. */
export async function renewAgain(
  id: string,
  { copy_custom_fields, ...terms }: V2RenewContractRequest,
): Promise<UnknownRecord | null> {
  const { client_id = null, ended_at } = mirrorReader.get('client_contracts', id) ?? {};
  const contracts = mirrorReader.rows('client_contracts', { where: { client_id } });
  const renewal = renewalTakenBack(id, contracts, todayLocalKey());
  if (!renewal) return null;
  const repo = mainSdkService.getOfflineRepo('client_contracts');
  await takeOverTrainers(id, renewal.id);
  if (copy_custom_fields !== false) await copyFields(id, renewal.id);
  const renewed_at = new Date(serverNow()).toISOString();
  const renewed = await repo.update(renewal.id, { status: 'active', renewed_at, ...terms });
  // As the server does at the first renewal.
  await repo.update(id, { status: 'archived', ended_at: ended_at ?? renewed_at });
  return renewed;
}

/** They may have changed since the renewal was first made. */
async function takeOverTrainers(from: string, to: string): Promise<void> {
  const repo = mainSdkService.getOfflineRepo('client_trainer_assignments');
  const assignmentsOf = (client_contract_id: string) =>
    mirrorReader.rows('client_trainer_assignments', { where: { client_contract_id } });
  const [now, then] = [assignmentsOf(from), assignmentsOf(to)];
  const isAmong = (rows: typeof now, trainer: unknown) =>
    rows.some(({ trainer_id }) => trainer_id === trainer);
  for (const { trainer_id } of now)
    if (!isAmong(then, trainer_id)) await repo.create({ client_contract_id: to, trainer_id });
  for (const { id, trainer_id } of then) if (!isAmong(now, trainer_id)) await repo.delete(id);
}

/** Such as a price that was corrected after the renewal was first made. */
async function copyFields(from: string, to: string): Promise<void> {
  const repo = mainSdkService.getOfflineRepo('custom_field_values');
  const valuesOf = (client_contract_id: string) =>
    mirrorReader.rows('custom_field_values', { where: { client_contract_id } });
  const then = valuesOf(to);
  for (const { field_definition_id, value } of valuesOf(from)) {
    const copy = then.find((row) => row.field_definition_id === field_definition_id);
    // Whoever fills the empty field meanwhile makes the same row.
    const id = copy?.id ?? (await derivedId(to, field_definition_id ?? ''));
    if (copy) await repo.update(id, { value });
    else await repo.create({ id, client_contract_id: to, field_definition_id, value });
  }
}

import { requireAi } from '@shared/ai/ai-error';
import type { AiClient, AiClientContext } from '@shared/ai/records';
import { groupBy } from '@shared/core/group-by';
import { asRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { joinName } from '@shared/people/display-name';
import { ApiEndpoints } from '@shared/sdk/generated/endpoints';
import { callEndpoint } from '../../sdk/call-endpoint';
import { ContractsApiError } from '../../sdk/contracts-api-error';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { key } from '../digests';
import { aiIdentity, assertIdentity } from '../identity';
import { freshTable } from './fresh-table';

export const isDenial = (error: unknown) =>
  error instanceof ContractsApiError && (error.status === 403 || error.status === 404);

/** Asks the server whether the trainer still has this client under this contract. */
export async function verify(ctx: AiClientContext): Promise<UnknownRecord> {
  assertIdentity(ctx.identity);
  requireAi(mainSdkService.getAuthToken(), 'unauthenticated', 'Melde dich erneut an.');
  const response = await callEndpoint(ApiEndpoints.staffGetClientProfile, {
    params: { contractId: ctx.contractId },
  }).catch((error) => {
    if (!isDenial(error)) throw error;
  });
  assertIdentity(ctx.identity);
  const profile = asRecord(response);
  requireAi(profile.id === ctx.clientId, 'scope_denied', 'Kunde oder Vertrag nicht verfügbar.');
  return profile;
}

const nameOf = ({ first_name, last_name, full_name }: UnknownRecord = {}) =>
  joinName(first_name, last_name) || textOrNull(full_name) || 'Kunde';

export async function clients(): Promise<AiClient[]> {
  const identity = aiIdentity();
  const [contracts, profiles] = await Promise.all([
    freshTable('client_contracts'),
    freshTable('profiles'),
  ]);
  assertIdentity(identity);
  const profileOf = new Map(profiles.rows.map((row) => [key(row), row]));
  const own = contracts.rows.filter(
    (row) => row.company_id === identity.companyId && row.client_id,
  );
  return [...groupBy(own, (row) => String(row.client_id))]
    .map(([id, rows]) => ({ id, name: nameOf(profileOf.get(id)), contractIds: rows.map(key) }))
    .sort((a, b) => a.id.localeCompare(b.id));
}

/*
 * Lists the signed-in company's clients from the mirror, and checks a single client context
 * against the server. `clients` needs no request, so it can be out of date; `verify` asks anew on
 * each call and returns the profile it received. `isDenial` tells a refusal by the server from
 * other failures.
 */
import { requireAi } from '@shared/ai/ai-error';
import type { AiClient, AiClientContext } from '@shared/ai/records';
import { groupBy } from '@shared/core/group-by';
import { asRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { joinName } from '@shared/people/display-name';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { callEndpoint } from '../../sdk/call-endpoint';
import { ContractsApiError } from '../../sdk/contracts-api-error';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { key } from '../digests';
import { assertIdentity, signedInIdentity } from '../identity';

export const isDenial = (error: unknown) =>
  error instanceof ContractsApiError && (error.status === 403 || error.status === 404);

/** Asks the server whether the trainer still has this client under this contract. */
export async function verify(ctx: AiClientContext): Promise<UnknownRecord> {
  // Checked before the request and again after it, since another account may have signed in during
  // the wait.
  assertIdentity(ctx.identity);
  requireAi(mainSdkService.getAuthToken(), 'unauthenticated', 'Melde dich erneut an.');
  const response = await callEndpoint(ApiEndpoints.staffGetClientProfile, {
    params: { contractId: ctx.contractId },
  }).catch((error) => {
    // A refusal leaves `response` undefined, so the id check below reports 'scope_denied'.
    // Anything else, such as a lost connection, is thrown on and not mistaken for withdrawn
    // access.
    if (!isDenial(error)) throw error;
  });
  assertIdentity(ctx.identity);
  const profile = asRecord(response);
  // The request names only the contract, so the profile must also prove to be that of the expected
  // client.
  requireAi(profile.id === ctx.clientId, 'scope_denied', 'Kunde oder Vertrag nicht verfügbar.');
  return profile;
}

/**
 * The default covers a contract whose client has no profile in the mirror: it is still listed, as
 * 'Kunde'.
 */
const nameOf = ({ first_name, last_name, full_name }: UnknownRecord = {}) =>
  joinName(first_name, last_name) || textOrNull(full_name) || 'Kunde';

/** As the windows know them: also without a connection, a trainer can take access away or refuse a change. */
export async function clients(): Promise<AiClient[]> {
  // Without the condition on `client_id`, contracts without a client would be grouped under the
  // text "null".
  const where = { company_id: signedInIdentity().companyId, client_id: { not: null } };
  const contracts = mirrorReader.columns('client_contracts', ['id', 'client_id'], { where });
  const names = ['id', 'first_name', 'last_name', 'full_name'] as const;
  const profileOf = new Map(mirrorReader.columns('profiles', names).map((row) => [row.id, row]));
  // A client with two contracts appears once, with both ids. Sorting by id keeps the order the
  // same when a name changes.
  return [...groupBy(contracts, ({ client_id }) => String(client_id))]
    .map(([id, rows]) => ({ id, name: nameOf(profileOf.get(id)), contractIds: rows.map(key) }))
    .sort((a, b) => a.id.localeCompare(b.id));
}

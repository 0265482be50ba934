/*
 * Pre-creates a client on the server, then pulls the tables the roster is built from, so that the
 * answer can tell whether the local mirror shows the client yet. Both exports capture the account
 * scope first and end in the same refresh. A change of account noticed during that refresh
 * surfaces as an error, while another failure of the refresh leaves the preparation standing and
 * comes back as `roster_synced: false`. The refresh can then be requested by itself.
 */
import type {
  ClientPreparationInput,
  ClientPreparationResult,
  PreparedClientRefreshInput,
} from '@shared/clients/preparation';
import { messageOr } from '@shared/core/failure-text';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { hasStaffRole } from '@shared/sdk/staff-roles';
import { z } from 'zod';
import { logger } from '../../logger';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { accountContext } from '../sdk/authed-fetch';
import { callEndpoint } from '../sdk/call-endpoint';
import { accountContextChanged, ContractsApiError } from '../sdk/contracts-api-error';
import { sessionIdentity } from '../sdk/session-identity';
import { sdkSyncService } from '../sync/sdk-sync-service';

const PULLED_TABLES = [
  'profiles',
  'user_company_roles',
  'client_contracts',
  'client_trainer_assignments',
] as const;

/**
 * Extra fields pass through to the caller, but a response that reports a sent invitation is
 * refused.
 */
const preparedClient = z.looseObject({
  user_id: z.guid(),
  contract_id: z.guid(),
  new_user: z.boolean(),
  invite_sent: z.literal(false),
});

/** One key for each trainer, company and address that is being prepared. */
const running = new Set<string>();

/** Returns the check that the account, its roles and the server are still the same. */
function captureScope(companyId: string): () => void {
  const identity = sessionIdentity();
  // A staff role counts only together with the company of the session, so naming another company
  // in the input is refused.
  if (!identity.userId || identity.companyId !== companyId || !hasStaffRole(identity.roles)) {
    throw new ContractsApiError('Not authorized for this company', 403, 'AUTH_FORBIDDEN');
  }
  const context = accountContext();
  return () => {
    if (accountContext() !== context) throw accountContextChanged();
  };
}

export async function prepareClient(
  input: ClientPreparationInput,
): Promise<ClientPreparationResult> {
  const { company_id } = input;
  const check = captureScope(company_id);
  // Normalized before the key is built, so spellings that differ in case or outer spaces count as
  // the same preparation.
  const email = input.email.trim().toLowerCase();
  const key = [sessionIdentity().userId, company_id, email].join(':');
  if (running.has(key)) {
    throw new ContractsApiError(
      'Preparation already in progress',
      409,
      'CLIENT_PREPARATION_PENDING',
    );
  }
  // Nothing is awaited between the lookup and this line, so two calls cannot both get past the
  // check.
  running.add(key);
  try {
    const body = {
      company_id,
      email,
      first_name: input.first_name?.trim() || undefined,
      last_name: input.last_name?.trim() || undefined,
      title: input.title?.trim() || undefined,
    };
    const response = await callEndpoint(ApiEndpoints.preCreateClient, { body });
    const { data: prepared } = preparedClient.safeParse(response);
    if (!prepared) throw new Error('Invalid preparation response');
    return {
      ...prepared,
      roster_synced: await refreshPrepared({ ...prepared, company_id }, check),
    };
  } finally {
    // The refresh is awaited inside the `try`, so the key stays taken until it ends, and a failure
    // frees it too.
    running.delete(key);
  }
}

export const refreshPreparedClient = async (input: PreparedClientRefreshInput) => ({
  roster_synced: await refreshPrepared(input, captureScope(input.company_id)),
});

/** Pulls what the roster is built from; true when the mirror then shows the client. */
async function refreshPrepared(
  { company_id, user_id, contract_id }: PreparedClientRefreshInput,
  check: () => void,
): Promise<boolean> {
  try {
    check();
    for (const table of PULLED_TABLES) {
      await sdkSyncService.syncSingleTable(table);
      check();
    }
    const contract = { id: contract_id, client_id: user_id, company_id };
    return (
      mirrorReader.count('profiles', { where: { id: user_id } }) > 0 &&
      mirrorReader.count('client_contracts', { where: contract }) > 0
    );
  } catch (error) {
    // Checked before anything is swallowed: a changed account must leave as an error, whatever
    // failed first.
    check();
    logger.warn(
      '[ClientPreparation] Mirror refresh unavailable:',
      messageOr(error, 'Unknown error'),
    );
    return false;
  }
}

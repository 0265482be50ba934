/*
 * Serves the status, history, acceptance, withdrawal and download of legal documents. The last
 * argument of each request is the actor, which the schema checks and `run` leaves unused. Status
 * and history first wait for the store and check the account again; the other three call their
 * function straight away.
 */
import type { LegalReceipt } from '@shared/legal/legal';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { z } from 'zod';
import { acceptDocument, readAcceptances } from '../../legal/acceptances';
import { legalRequest } from '../../legal/legal-request';
import { readLegalStatus } from '../../legal/personal-legal-status';
import { withdrawConsent } from '../../legal/withdrawals';
import { sdkStorage } from '../../persistence/sdk-storage';
import { actorMatches } from '../actor';
import { BaseIpcHandler } from '../base-ipc-handler';
import { labelled } from '../failure';
import type { RequestContext, RequestTable } from '../request-table';
import { namingAccountChange } from '../server-failure';

/**
 * Runs `actorMatches` on the raw value. A falsy result fails the arguments, so `run` does not
 * start for another actor.
 */
const actor = z.custom<string>(actorMatches);

const statusQuery = z.object({
  audience: z.enum(['b2c', 'b2b']),
  locale: z.enum(['de', 'en']),
  company_id: z.guid().optional(),
});

/**
 * Paging starts at offset 0 and takes 1 to 100 entries; a limit of 0 or 101 is rejected and not
 * clamped.
 */
const historyQuery = z.object({
  offset: z.int().min(0).optional(),
  limit: z.int().min(1).max(100).optional(),
  company_id: z.guid().optional(),
});

/**
 * The actor is checked inside the record as well as at the end of the tuple. The hash must be 64
 * lowercase hex digits, so an uppercase one fails. The name is measured before it is trimmed: 199
 * letters with two spaces around them make 201 characters and fail, and a name of spaces alone is
 * trimmed to nothing and fails `min(1)`.
 */
const acceptance = z.object({
  expected_actor_id: actor,
  id: z.guid(),
  document_id: z.guid(),
  document_hash: z.string().regex(/^[0-9a-f]{64}$/),
  company_id: z.guid().optional(),
  actor_name: z.string().max(200).trim().min(1).optional(),
  authority_confirmed: z.boolean().optional(),
});

const failure = namingAccountChange(labelled('[Legal] Request failed:'));

/** The consents are kept in the store, which may still be opening right after sign-in. */
async function withOpenStore({ account }: RequestContext) {
  await sdkStorage.initialize();
  // The account can change while the store opens, so this check has to stand between the wait and
  // the read.
  account.assertSame();
  return account;
}

/** Legal documents and consents. Every request ends with the account that the page acts for. */
export class LegalIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    legalStatus: {
      label: 'Legal status unavailable',
      args: z.tuple([statusQuery, actor]),
      run: async ([query], context) => {
        // The returned account is not needed here, but the wait and the check must be over before
        // the status is read.
        await withOpenStore(context);
        return readLegalStatus(query);
      },
      failure,
    },
    legalHistory: {
      label: 'Legal history unavailable',
      args: z.tuple([historyQuery, actor]),
      run: async ([query], context) => readAcceptances(await withOpenStore(context), query),
      failure,
    },
    legalAccept: {
      label: 'Acceptance failed',
      args: z.tuple([acceptance, actor]),
      run: ([request], { account }) => acceptDocument(account, request),
      failure,
    },
    legalWithdraw: {
      label: 'Withdrawal failed',
      args: z.tuple([z.guid(), z.guid(), actor]),
      run: ([id, requestId], { account }) => withdrawConsent(account, id, requestId),
      failure,
    },
    legalDownload: {
      label: 'Document unavailable',
      args: z.tuple([z.guid(), actor]),
      run: ([id]) => legalRequest<LegalReceipt>(ApiEndpoints.legalDownload, { params: { id } }),
      failure,
    },
  };
}

/*
 * Reads pages of legal acceptances and records new ones, keeping the local health erasure state in
 * step with the server. Accepting a document changes that state only after the receipt has been
 * compared with the account and the request.
 */
import type {
  LegalAcceptanceRequest,
  LegalHistoryPage,
  LegalHistoryQuery,
  LegalReceipt,
} from '@shared/legal/legal';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { healthErasureState } from '../persistence/health/erasure-state';
import { recordsOf } from '../sdk/call-endpoint';
import { legalRequest } from './legal-request';
import type { Account } from './withdrawals';

/** Remembers the health consents among them, since a withdrawal must know its scope offline. */
export async function readAcceptances(
  account: Account,
  { offset = 0, limit = 50, company_id }: LegalHistoryQuery,
): Promise<LegalHistoryPage> {
  const page = await legalRequest<LegalHistoryPage>(ApiEndpoints.legalListAcceptances, {
    query: { offset, limit, company_id },
  });
  healthErasureState.remember(account.userId, recordsOf<LegalReceipt>(page.items));
  return page;
}

/** A granted health consent lifts the block on its scope, unless it was withdrawn meanwhile. */
export async function acceptDocument(
  { userId }: Account,
  request: LegalAcceptanceRequest,
): Promise<LegalReceipt> {
  // Read before the request goes out, so that a withdrawal begun while it is under way isn't in
  // the list. `confirmGrant` can then tell it from the earlier ones.
  const earlier = healthErasureState.withdrawals(userId).map(({ sequence }) => sequence);
  const receipt = await legalRequest<LegalReceipt>(ApiEndpoints.legalAccept, { body: request });
  // Both the id and the hash must match, so a receipt for another text of the document lifts
  // nothing.
  const grantsHealthScope =
    receipt.actor_id === userId &&
    receipt.kind === 'health_consent' &&
    !receipt.withdrawn_at &&
    receipt.document_id === request.document_id &&
    receipt.document_hash === request.document_hash;
  if (grantsHealthScope) healthErasureState.confirmGrant(userId, receipt.scope, earlier);
  return receipt;
}

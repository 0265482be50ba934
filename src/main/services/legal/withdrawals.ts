import type { LegalReceipt } from '@shared/legal/legal';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { logger } from '../../logger';
import { healthErasureState } from '../persistence/health/erasure-state';
import type { CapturedIdentity } from '../sdk/identity-guard';
import { legalRequest } from './legal-request';

export type Account = CapturedIdentity & { readonly userId: string };

async function sendWithdrawal(
  { userId }: Account,
  acceptanceId: string,
  requestId: string,
): Promise<LegalReceipt> {
  const receipt = await legalRequest<LegalReceipt>(ApiEndpoints.legalWithdraw, {
    params: { id: acceptanceId },
    body: { id: requestId, expected_actor_id: userId },
  });
  if (receipt.id !== acceptanceId || receipt.actor_id !== userId || !receipt.withdrawn_at) {
    throw new Error('Withdrawal mismatch');
  }
  healthErasureState.confirmWithdrawal(userId, acceptanceId);
  return receipt;
}

/**
 * Erases the scope's data here first. If the request then fails, the withdrawal stays pending, and
 * the error's details say so: without a connection, the page can't read it from the status.
 */
export function withdrawConsent(
  account: Account,
  acceptanceId: string,
  requestId: string,
): Promise<LegalReceipt> {
  healthErasureState.beginWithdrawal(account.userId, acceptanceId, requestId);
  return sendWithdrawal(account, acceptanceId, requestId).catch((error) => {
    throw Object.assign(error, { details: { is_pending: true } });
  });
}

/** Each goes under its first request id. One that fails again waits for the next call. */
export async function resendPendingWithdrawals(account: Account): Promise<void> {
  for (const { acceptanceId, requestId } of healthErasureState.withdrawals(account.userId)) {
    await sendWithdrawal(account, acceptanceId, requestId).catch((error) =>
      logger.warn('[Legal] A withdrawal could not be sent again:', error),
    );
    account.assertSame();
  }
}

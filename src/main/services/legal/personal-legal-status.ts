import { isRecord } from '@shared/core/guards';
import { ApiEndpoints } from '@shared/sdk/generated/endpoints';
import type { Language } from '@shared/text/language';
import { logger } from '../../logger';
import { healthErasureState } from '../persistence/health/erasure-state';
import type { PendingWithdrawal } from '../persistence/health/health-state';
import { type CapturedIdentity, captureIdentity } from '../sdk/identity-guard';
import { legalRequest } from './legal-request';

/**
 * Reads what the signed-in user has consented to and acts on it: health data whose consent was
 * withdrawn, perhaps on another device, is erased here too. Withdrawals that the server has not
 * heard of go first, so that its answer knows them.
 */
export async function readPersonalLegalStatus(locale: Language): Promise<unknown> {
  const identity = captureIdentity();
  const { userId } = identity;
  if (!userId) throw new Error('Authentication required');
  for (const withdrawal of healthErasureState.withdrawals(userId)) {
    identity.assertSame();
    await sendWithdrawalAgain(userId, withdrawal, identity);
  }
  identity.assertSame();
  const status = await legalRequest(ApiEndpoints.legalGetStatus, {
    query: { audience: 'b2c', locale },
  });
  identity.assertSame();
  await healthErasureState.apply(userId, status, readErasedItems, identity.isSame);
  return status;
}

const readErasedItems = (id: string, cursor: string) =>
  legalRequest(ApiEndpoints.legalHealthErasureItems, { params: { id }, query: { cursor } });

/** One that fails stays pending: the next status read sends it once more. */
async function sendWithdrawalAgain(
  userId: string,
  { acceptanceId, requestId }: PendingWithdrawal,
  identity: CapturedIdentity,
): Promise<void> {
  try {
    const receipt = await legalRequest(ApiEndpoints.legalWithdraw, {
      params: { id: acceptanceId },
      body: { id: requestId, expected_actor_id: userId },
    });
    const isConfirmed =
      isRecord(receipt) &&
      receipt.id === acceptanceId &&
      receipt.actor_id === userId &&
      Boolean(receipt.withdrawn_at);
    if (isConfirmed && identity.isSame()) {
      healthErasureState.confirmWithdrawal(userId, acceptanceId);
    }
  } catch (error) {
    logger.warn('[Legal] A withdrawal could not be sent again:', error);
  }
}

import type { LegalStatus, LegalStatusQuery, ServerLegalStatus } from '@shared/legal/legal';
import { ApiEndpoints } from '@shared/sdk/generated/endpoints';
import type { Language } from '@shared/text/language';
import { healthErasureState } from '../persistence/health/erasure-state';
import { captureIdentity } from '../sdk/identity-guard';
import { legalRequest } from './legal-request';
import { resendPendingWithdrawals } from './withdrawals';

const readErasedItems = (id: string, cursor: string) =>
  legalRequest(ApiEndpoints.legalHealthErasureItems, { params: { id }, query: { cursor } });

/**
 * Reads what the signed-in user, or the company, has agreed to. The personal status is acted on:
 * health data whose consent was withdrawn, perhaps on another device, is erased here too.
 * Withdrawals that the server has not received go first, so that its response reflects them.
 */
export async function readLegalStatus(query: LegalStatusQuery): Promise<LegalStatus> {
  const identity = captureIdentity();
  const { userId } = identity;
  if (!userId) throw new Error('Authentication required');
  await resendPendingWithdrawals({ ...identity, userId });
  const status = await legalRequest<ServerLegalStatus>(ApiEndpoints.legalGetStatus, {
    query: { ...query },
  });
  identity.assertSame();
  if (!query.company_id) {
    await healthErasureState.apply(userId, status, readErasedItems, identity.isSame);
  }
  const local_withdrawals = healthErasureState.withdrawals(userId).map(({ scope }) => scope);
  return { ...status, local_withdrawals };
}

export const readPersonalLegalStatus = (locale: Language) =>
  readLegalStatus({ audience: 'b2c', locale });

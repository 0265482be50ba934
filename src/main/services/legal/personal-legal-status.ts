import type { LegalStatus, LegalStatusQuery, ServerLegalStatus } from '@shared/legal/legal';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import type { Language } from '@shared/text/language';
import { logger } from '../../logger';
import { healthErasureState } from '../persistence/health/erasure-state';
import { type CapturedIdentity, captureIdentity } from '../sdk/identity-guard';
import { legalRequest } from './legal-request';
import { resendPendingWithdrawals } from './withdrawals';

const REPEAT_AFTER_MS = 5 * 60_000;

const readErasedItems = (id: string, cursor: string) =>
  legalRequest(ApiEndpoints.legalHealthErasureItems, { params: { id }, query: { cursor } });

let repetition: NodeJS.Timeout | undefined;

/**
 * Only a later status ends a withdrawal that the server has not received, or an erasure that it
 * has not finished. Until then the user's own health data, the profile included, can't be written.
 */
function repeatWhileUnsettled(identity: CapturedIdentity, locale: Language): void {
  // A response that comes after an account switch must leave the next account's timer alone.
  if (!identity.isSame()) return;
  clearTimeout(repetition);
  if (!healthErasureState.isUnsettled(identity.userId ?? '')) return;
  repetition = setTimeout(() => {
    if (!identity.isSame()) return;
    readPersonalLegalStatus(locale).catch((error) =>
      logger.warn('[Legal] The status could not be read again:', error),
    );
  }, REPEAT_AFTER_MS).unref();
}

/**
 * Reads what the signed-in user, or the company, has agreed to. The personal status is acted on:
 * health data whose consent was withdrawn, perhaps on another device, is erased here too.
 */
export async function readLegalStatus(query: LegalStatusQuery): Promise<LegalStatus> {
  const identity = captureIdentity();
  try {
    return await readAndApply(query, identity);
  } finally {
    repeatWhileUnsettled(identity, query.locale);
  }
}

/** Withdrawals that the server has not received go first, so that its response reflects them. */
async function readAndApply(
  query: LegalStatusQuery,
  identity: CapturedIdentity,
): Promise<LegalStatus> {
  const { userId } = identity;
  if (!userId) throw new Error('Authentication required');
  await resendPendingWithdrawals({ ...identity, userId });
  const status = await legalRequest<ServerLegalStatus>(ApiEndpoints.legalGetStatus, {
    query: { ...query },
  });
  if (!query.company_id) {
    await healthErasureState.apply(userId, status, readErasedItems, identity.isSame);
  }
  const local_withdrawals = healthErasureState.withdrawals(userId).map(({ scope }) => scope);
  return { ...status, local_withdrawals };
}

export const readPersonalLegalStatus = (locale: Language) =>
  readLegalStatus({ audience: 'b2c', locale });

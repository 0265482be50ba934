/*
 * Tells whether the signed-in user may see a client's body data, from two reads: the consents for
 * this company and the client's contracts. Users looking at themselves are granted access without
 * either.
 */
import { useClientContracts } from '@/hooks/use-client-contracts';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereEquals } from '@/lib/query/filters';
import { useAuthStore } from '@/stores/auth-store';

export type BodyAccess = 'granted' | 'notShared' | 'unknown';

/** Height and weight need the client's consent and an active contract. */
export function useBodyAccess(clientId: string): BodyAccess {
  const { userId, companyId } = useAuthStore();
  const asks = Boolean(companyId) && userId !== clientId;
  const consents = useEntityPageAdvanced(
    'healthDataConsent',
    {
      filters: [
        whereEquals('user_id', clientId),
        whereEquals('company_id', companyId),
        whereEquals('category', 'body'),
      ],
      limit: 100,
    },
    { enabled: asks },
  );
  const contracts = useClientContracts(asks ? clientId : undefined);
  if (userId === clientId) return 'granted';
  // Loading and failed reads both end here, so callers can tell a missing answer from a refusal.
  if (!consents.isSuccess || !contracts.isSuccess) return 'unknown';
  // One consent that isn't revoked and one active, undeleted contract are enough.
  return consents.data.items.some(({ revoked_at }) => !revoked_at) &&
    contracts.data.some(({ status, deleted_at }) => status === 'active' && !deleted_at)
    ? 'granted'
    : 'notShared';
}

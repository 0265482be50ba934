/*
 * Fetches activity energy in two steps: the contract is read first, and only if it is active and
 * matches does the query for the day start. The signed-in user is part of both keys, so answers
 * aren't shared between accounts or roles.
 */
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { useAuthStore } from '@/stores/auth-store';

const FRESH_MS = 30_000;

/**
 * A client's recorded activity on one day; an empty `day` is their today. Health data is neither
 * requested nor returned unless a fresh read shows the contract as active.
 */
export function useStaffActivityEnergy(userId: Id, contractId: Id, day: string) {
  const { isAuthenticated, companyId, userId: actorId, role } = useAuthStore();
  const ready = Boolean(isAuthenticated && companyId && actorId && userId && contractId);
  // A stale time of 0 has each mount read the contract again.
  const contract = useIpcQuery(
    queryKeys.activityEnergy.planContract(companyId, actorId, role, userId, contractId),
    () => ipc.entity('clientContracts').get(contractId ?? ''),
    { enabled: ready, staleTime: 0 },
  );
  // While a read is under way or has failed, the cached contract doesn't count.
  const row = ready && !contract.isFetching && !contract.isError ? contract.data : null;
  const available = Boolean(
    row &&
      row.id === contractId &&
      row.client_id === userId &&
      row.company_id === companyId &&
      row.status === 'active',
  );
  const { data, isLoading, isFetching, error, refetch } = useIpcQuery(
    queryKeys.activityEnergy.planDay(companyId, actorId, role, userId, contractId, day),
    () => ipc.analytics.getStaffActivityEnergy(userId ?? '', day || undefined),
    {
      enabled: available,
      staleTime: FRESH_MS,
      meta: { handledHealthConsentForbidden: true },
    },
  );
  // A disabled query can still hold cached data, so it is withheld here too.
  return {
    available,
    data: available && !error ? data : undefined,
    isLoading,
    isFetching,
    error,
    refetch,
  };
}

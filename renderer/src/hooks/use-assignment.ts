/*
 * Answers whether the signed-in user is assigned to a client. `useAssignment` does it in steps:
 * running substitutions give the trainer ids, the client's active contracts give the contract ids,
 * and one assignment found for both is enough. `usePreparationAssignment` asks the same for a
 * single pending contract and the user alone, while `useHasLostClient` goes by an empty contract
 * list. A false `isAssigned` means no only once `isKnown` is true.
 */
import { activeContracts } from '@shared/contracts/contract-life';
import { isManagementRole } from '@shared/sdk/staff-roles';
import { useQuery as useAlwaysActiveQuery } from '@tanstack/react-query';
import type { ClientContract } from '@/lib/contract-name';
import { ipc } from '@/lib/ipc';
import { whereEquals, whereIn } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { type Id, key } from '@/lib/query/keys/key';
import { substitutionState } from '@/lib/substitutions';
import { useAuthStore } from '@/stores/auth-store';
import { fetchClientContracts, useClientContracts } from './use-client-contracts';
import { useLocalToday } from './use-client-day';
import { useIpcQuery } from './use-ipc-query';

interface Assignment {
  readonly isAssigned: boolean;
  /** False while a query that decides it is still out. */
  readonly isKnown: boolean;
}

const findAssignment = (contractIds: readonly string[], staffIds: readonly string[]) =>
  ipc.entity('clientTrainerAssignments').getPageAdvanced({
    filters: [whereIn('client_contract_id', contractIds), whereIn('trainer_id', staffIds)],
    limit: 1,
  });

/** Mirrors the server's sync filter: own active contracts, and those of colleagues one covers for. */
export function useAssignment(clientId: Id): Assignment {
  const { userId, role } = useAuthStore();
  const isManagement = isManagementRole(role);
  // Without a client or a user nothing is asked either, and the answer is a known no unless the
  // role is a management one.
  const asks = !isManagement && Boolean(clientId && userId);

  const substitutions = useIpcQuery(
    queryKeys.substitutions.active(userId),
    () =>
      ipc.entity('trainerSubstitutions').getPageAdvanced({
        filters: [whereEquals('substitute_trainer_id', userId), whereEquals('status', 'active')],
        // Ended ones keep their status, and must not crowd out those that run.
        orderBy: 'ends_at',
        orderDir: 'DESC',
        limit: 100,
      }),
    { enabled: asks },
  );
  const absent = (substitutions.data?.items ?? []).filter(
    (row) => substitutionState(row, Date.now()) === 'active',
  );
  // The user's own id and those of the colleagues covered for, each once: user 7 with two
  // substitutions for 9 gives 7 and 9. A row without an absent trainer adds nothing.
  const staffIds = [
    ...new Set([userId ?? '', ...absent.flatMap((row) => row.absent_trainer_id ?? [])]),
  ];

  const contracts = useClientContracts(asks ? clientId : undefined);
  // Sorted because the ids become part of a query key, where the same contracts in another order
  // would count as a different query.
  const contractIds = activeContracts(contracts.data ?? [], useLocalToday())
    .map(({ id }) => id)
    .sort();

  // With no active contract the answer is no without asking. A disabled query that has no data
  // stays pending, so `isKnown` may count this one only when it is enabled.
  const hasContracts = asks && contractIds.length > 0;
  // This can run with the user's own id while the substitutions are still loading. New ids change
  // the key and ask again.
  const assignments = useIpcQuery(
    key(
      ...queryKeys.entity.all('clientTrainerAssignments'),
      'forClient',
      clientId,
      contractIds,
      staffIds,
    ),
    () => findAssignment(contractIds, staffIds),
    { enabled: hasContracts },
  );

  if (!asks) return { isAssigned: isManagement, isKnown: true };
  return {
    isAssigned: Boolean(assignments.data?.items.length),
    isKnown: !(
      substitutions.isPending ||
      contracts.isPending ||
      (hasContracts && assignments.isPending)
    ),
  };
}

export const useIsAssigned = (clientId: Id): boolean => useAssignment(clientId).isAssigned;

/**
 * A trainer who has lost a client has none of the contracts left. Hidden tabs ask too: they keep
 * what they show until they render again.
 */
export function useHasLostClient(clientId: Id): boolean {
  const { userId, companyId, role } = useAuthStore();
  const mayLose = !isManagementRole(role) && clientId !== userId;
  const contracts = useAlwaysActiveQuery({
    queryKey: queryKeys.clients.contracts(clientId),
    queryFn: fetchClientContracts(clientId, companyId),
    enabled: Boolean(mayLose && clientId && companyId),
  });
  // Missing data, as while loading, is not a loss. Only a list that has arrived and is empty
  // counts.
  return mayLose && contracts.data?.length === 0;
}

/** A pending contract is prepared by its own trainers: substitutions don't count. */
export function usePreparationAssignment(
  clientId: Id,
  contract: ClientContract | null,
): Assignment {
  const { userId, companyId, role } = useAuthStore();
  // Company and client are compared as well, so a contract belonging to another client is never
  // taken for this one's.
  const isPrepared =
    Boolean(userId) &&
    contract?.status === 'pending' &&
    contract.company_id === companyId &&
    contract.client_id === clientId;
  // Roles that are neither trainer nor management fall through to a known no.
  const asks = isPrepared && role === 'trainer';
  const assignments = useIpcQuery(
    queryKeys.clients.preparationAssignments(clientId, contract?.id, userId, companyId),
    () => findAssignment([contract?.id ?? ''], [userId ?? '']),
    { enabled: asks },
  );
  return asks
    ? { isAssigned: Boolean(assignments.data?.items.length), isKnown: !assignments.isPending }
    : { isAssigned: isPrepared && isManagementRole(role), isKnown: true };
}

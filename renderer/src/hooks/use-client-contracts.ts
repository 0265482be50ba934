import { contractStates, selectClientContract } from '@shared/contracts/contract-life';
import { todayLocalKey } from '@shared/text/format-date';
import type { ClientContract } from '@/lib/contract-name';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { type QueryClient, useQuery } from '@/lib/query/view-query';
import { contractScope, useClientDetailUiStore } from '@/stores/client-detail-ui-store';
import { useLocalToday } from './use-client-day';
import { useCompanyId } from './use-company-id';
import { ipcQueryFn } from './use-ipc-query';

/** The one query function of `queryKeys.clients.contracts`: the cache keeps only one per key. */
export const fetchClientContracts = (clientId: Id, companyId: Id) =>
  ipcQueryFn<readonly ClientContract[]>(async () =>
    clientId
      ? ipc.clients.getClientContracts(clientId, companyId ? { companyId } : undefined)
      : { success: true, data: [] },
  );

export const clientContractsQuery = (clientId: Id, companyId: Id) => ({
  queryKey: queryKeys.clients.contracts(clientId),
  queryFn: fetchClientContracts(clientId, companyId),
});

/** The client's contracts within the company, newest start first. */
export function useClientContracts(clientId: Id) {
  const companyId = useCompanyId();
  return useQuery({
    ...clientContractsQuery(clientId, companyId),
    enabled: Boolean(clientId && companyId),
  });
}

/** The contract of `useWorkspaceContract`, before any screen shows it. Undefined until it is loaded. */
export function loadedWorkspaceContract(
  cache: QueryClient,
  clientId: string,
  companyId: string,
): ClientContract | null | undefined {
  const { queryKey } = clientContractsQuery(clientId, companyId);
  const contracts = cache.getQueryData<readonly ClientContract[]>(queryKey);
  const scope = contractScope(companyId, clientId);
  const { selectedContracts } = useClientDetailUiStore.getState();
  return contracts && selectClientContract(contracts, todayLocalKey(), selectedContracts[scope]);
}

export function useSelectedClientContract(
  clientId: Id,
  contracts: readonly ClientContract[] | undefined,
): ClientContract | null {
  const scope = contractScope(useCompanyId(), clientId ?? '');
  const chosenId = useClientDetailUiStore((state) => state.selectedContracts[scope]);
  return selectClientContract(contracts ?? [], useLocalToday(), chosenId);
}

/** The contract that the header shows and every panel works in, with the query behind it. */
export function useWorkspaceContract(clientId: Id) {
  const contracts = useClientContracts(clientId);
  return { contract: useSelectedClientContract(clientId, contracts.data), contracts };
}

/**
 * What the state of each of the client's contracts is called today. `own` was read by itself, and may be
 * newer than the client's list.
 */
export function useContractStates(clientId: Id, own?: ClientContract) {
  const contracts = useClientContracts(clientId).data ?? [];
  const others = contracts.filter(({ id }) => id !== own?.id);
  return contractStates(own ? [own, ...others] : others, useLocalToday());
}

import { useClientContracts } from '@/hooks/use-client-contracts';
import { ipcQueryFn } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { whereIn } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { useQueries } from '@/lib/query/view-query';
import { SETUP_STEPS } from '../lib/setup-steps';

const COUNTED = SETUP_STEPS.flatMap(({ id, rows }) => (rows ? { id, ...rows } : []));

/** Each step of the guide with what the mirror says about it. */
export function useSetupSteps(clientId: string) {
  const contractIds = useClientContracts(clientId).data?.map(({ id }) => id) ?? [];
  const reads = useQueries({
    queries: COUNTED.map(({ entity, column }) => {
      const owners = column === 'client_contract_id' ? contractIds : [clientId];
      const query = { filters: [whereIn(column, owners)], limit: 1 };
      return {
        queryKey: queryKeys.entity.advancedList(entity, query),
        queryFn: ipcQueryFn(() => ipc.entity(entity).getPageAdvanced(query)),
      };
    }),
  });
  return SETUP_STEPS.map((step) => {
    const read = reads[COUNTED.findIndex(({ id }) => id === step.id)];
    return {
      ...step,
      count: read?.data?.total ?? 0,
      hasFailed: read?.isError ?? false,
      isSettled: read?.isSuccess ?? true,
      retry: () => void read?.refetch(),
    };
  });
}

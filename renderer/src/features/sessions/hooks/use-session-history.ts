import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';

/** The latest sessions of a contract, or without a limit all. The list stays while it grows. */
export const useSessionHistory = (contractId: string, limit: number | undefined) =>
  useIpcQuery(
    queryKeys.clientActivity.sessionHistory(contractId, limit),
    () => ipc.clientActivity.sessionHistory({ clientContractId: contractId, limit }),
    { placeholderData: (before) => before },
  );

import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';

/** The latest sessions of a client, or without a limit all. The list stays while it grows. */
export const useSessionHistory = (clientId: string, limit: number | undefined) =>
  useIpcQuery(
    queryKeys.clientActivity.sessionHistory(clientId, limit),
    () => ipc.clientActivity.sessionHistory({ clientUserId: clientId, limit }),
    { placeholderData: (before) => before },
  );

import { useClientDay } from '@/hooks/use-client-day';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';

/**
 * The day series of a client's sensors. Their window moves at the client's midnight. The server may
 * take its time, so what is stored here shows until it has replied.
 */
export function useHealthPanel(clientId: string) {
  const { today } = useClientDay(clientId);
  const { data, error, isFetching, refetch } = useIpcQuery(
    queryKeys.clients.healthPanel(clientId, today),
    () => ipc.clients.healthPanel({ clientId }),
  );
  const isWaiting = data === undefined && error === null;
  const stored = useIpcQuery(
    queryKeys.clients.healthPanel(clientId, { today, storedOnly: true }),
    () => ipc.clients.healthPanel({ clientId, storedOnly: true }),
    { enabled: isWaiting },
  );
  const hasStored = isWaiting && stored.data !== undefined && stored.data.series.length > 0;
  return {
    data: hasStored ? stored.data : data,
    /** The server's part hasn't arrived yet. */
    isPreliminary: hasStored,
    error,
    isFetching,
    refetch,
  };
}

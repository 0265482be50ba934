import { useClientDay } from '@/hooks/use-client-day';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';

/** The day series of a client's sensors. Their window moves at the client's midnight. */
export function useHealthPanel(clientId: string) {
  const { today } = useClientDay(clientId);
  return useIpcQuery(queryKeys.clients.healthPanel(clientId, today), () =>
    ipc.clients.healthPanel({ clientId }),
  );
}

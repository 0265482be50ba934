import { failureText } from '@shared/core/failure-text';
import { useEffect } from 'react';
import { toast } from 'sonner';
import { useAction } from '@/hooks/use-action';
import { callAi, onAiEvent } from '@/lib/ipc/ai';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQuery, useQueryClient } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { aiChatActorScope } from '../lib/chat-store';
import { numberedConnections } from '../lib/numbered-connections';

/** Only reading the state compares waiting changes with the server, so nothing announces them. */
const SYNC_POLL_MS = 10_000;

export function useAiState() {
  const actorScope = useAuthStore(aiChatActorScope);
  const cache = useQueryClient();
  useEffect(
    () =>
      onAiEvent('onAiChanged', () => void refreshReads(cache, [queryKeys.ai.state(actorScope)])),
    [cache, actorScope],
  );
  return useQuery({
    queryKey: queryKeys.ai.state(actorScope),
    queryFn: () => callAi((ai) => ai.state()),
    select: (state) => ({ ...state, connections: numberedConnections(state.connections) }),
    staleTime: 0,
    refetchInterval: ({ state }) =>
      state.data?.operations.some(({ status }) => status === 'sync_pending') ? SYNC_POLL_MS : false,
    refetchIntervalInBackground: true,
    meta: { background: true },
  });
}

/** The page's actions run one at a time. */
export const useAiAction = () => useAction((error) => toast.error(failureText(error)));
export type AiPageAction = ReturnType<typeof useAiAction>;

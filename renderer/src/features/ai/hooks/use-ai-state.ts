/*
 * Reads the AI state for the signed-in actor and keeps it fresh, by events from the main process
 * and by polling while something is pending. The query key contains the actor's scope, so one
 * actor's data isn't shown to another. A failed action refreshes the same key.
 */
import { type AiUiState, isOpenProposal } from '@shared/ai/records';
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

/** Only reading the state compares waiting changes with the server, and lets proposals expire. */
const SYNC_POLL_MS = 10_000;

/**
 * Gives the wait in milliseconds, or false for no polling. A pending sync takes precedence over
 * any expiry.
 */
function nextReadIn({ operations, proposals }: AiUiState): number | false {
  if (operations.some(({ status }) => status === 'sync_pending')) return SYNC_POLL_MS;
  const open = proposals.filter(isOpenProposal);
  // Without open proposals this is Infinity, which the length check below keeps from being used.
  const expiry = Math.min(...open.map(({ expiresAt }) => Date.parse(expiresAt)));
  // Waits for the earliest expiry, but at least 10 seconds: 5 minutes ahead gives 300,000, while 3
  // seconds ahead or already past gives 10,000.
  return open.length > 0 && Math.max(expiry - Date.now(), SYNC_POLL_MS);
}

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
    // Applied to what the hook returns; the cache keeps the connections as they were read.
    select: (state) => ({ ...state, connections: numberedConnections(state.connections) }),
    staleTime: 0,
    refetchInterval: ({ state }) => (state.data ? nextReadIn(state.data) : false),
    refetchIntervalInBackground: true,
    meta: { background: true },
  });
}

/** The page's actions run one at a time. One that fails may show that the page is out of date. */
export function useAiAction() {
  const queryKey = queryKeys.ai.state(useAuthStore(aiChatActorScope));
  const cache = useQueryClient();
  return useAction((error) => {
    toast.error(failureText(error));
    void refreshReads(cache, [queryKey]);
  });
}
export type AiPageAction = ReturnType<typeof useAiAction>;

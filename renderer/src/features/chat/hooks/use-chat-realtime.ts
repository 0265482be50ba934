/*
 * Starts the message, conversation and peer subscriptions in one effect and returns their joint
 * release as its cleanup, so they end with the component or when the query client changes.
 */
import { releaseAll } from '@shared/core/release';
import { useEffect } from 'react';
import { useQueryClient } from '@/lib/query/view-query';
import { followConversations } from '../lib/follow-conversations';
import { followMessages } from '../lib/follow-messages';
import { followPeers } from '../lib/follow-peers';

/** The window's chat subscriptions. No other listener refreshes the chat's tables. */
export function useChatRealtime(): void {
  const cache = useQueryClient();
  useEffect(
    () => releaseAll([...followMessages(cache), ...followConversations(cache), ...followPeers()]),
    [cache],
  );
}

/*
 * Requests a refresh for the query key of the conversation list and for no other.
 */
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import type { QueryClient } from '@/lib/query/view-query';

export const refreshConversationList = (cache: QueryClient): Promise<void> =>
  refreshReads(cache, [queryKeys.chat.conversations()]);

import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import type { QueryClient } from '@/lib/query/view-query';

const drains = new WeakMap<QueryClient, { dirty: boolean }>();

/** Requests that arrive during a refresh fold into one more pass. */
export async function refreshConversationList(cache: QueryClient): Promise<void> {
  const running = drains.get(cache);
  if (running) {
    running.dirty = true;
    return;
  }
  const drain = { dirty: true };
  drains.set(cache, drain);
  try {
    while (drain.dirty) {
      drain.dirty = false;
      await refreshReads(cache, [queryKeys.chat.conversations()]);
    }
  } finally {
    drains.delete(cache);
  }
}

/*
 * Combines the server's notifications with the entries kept in the local store into one feed with
 * an unread count. Server rows come from a query that is refreshed on hints and sync changes,
 * local ones from the store, and both pass through the merge. Actions look at an item's source to
 * decide where the change goes: to the store for local entries, to a server write for the others.
 */
import { releaseAll } from '@shared/core/release';
import { useEffect, useMemo } from 'react';
import { useEntityUpdate } from '@/hooks/use-entity';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc, WriteSet } from '@/lib/ipc';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { invalidateEntityQueries } from '@/lib/query/query-invalidation';
import { RefreshBatch } from '@/lib/query/refresh-batch';
import { useMutation, useQueryClient } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { countUnread, type FeedItem, mergeNotificationFeed } from '../lib/notification-feed';
import { useNotificationStore } from '../lib/notification-store';

/**
 * Also the bound for hasOlder: with a total of 200 the feed holds every row, with 201 there is an
 * older one it doesn't list.
 */
const FEED_SERVER_LIMIT = 200;

function markRead(ids: readonly string[]) {
  // Gathered into one set and stored together, instead of one request for each notification.
  const writes = new WriteSet();
  for (const id of ids) writes.update('notifications', id, { is_read: true });
  return writes.store();
}

export type NotificationFeed = ReturnType<typeof useNotificationFeed>;

/** Every surface calls this, and all share one query. */
export function useNotificationFeed() {
  const userId = useAuthStore((auth) => auth.userId);
  const cache = useQueryClient();
  const queryKey = queryKeys.notifications.recipient(userId);
  const { data, isLoading, error, refetch } = useIpcQuery(
    queryKey,
    () =>
      ipc.entity('notifications').getPageAdvanced({
        filters: [whereEquals('recipient_id', userId)],
        orderBy: 'created_at',
        orderDir: 'DESC',
        limit: FEED_SERVER_LIMIT,
        offset: 0,
      }),
    { enabled: Boolean(userId), meta: { background: true } },
  );
  // Both events ask for the same refresh, and the batch collects them. The cleanup ends both
  // subscriptions and discards the batch, so a refresh still waiting for the former user is
  // dropped.
  useEffect(() => {
    const batch = new RefreshBatch(cache);
    const refresh = () => batch.add([queryKeys.notifications.recipient(userId)]);
    return releaseAll([
      ipc.chat.onNotificationHint(refresh),
      ipc.chat.onSyncChanges('notifications', refresh),
      () => batch.discard(),
    ]);
  }, [cache, userId]);

  const entries = useNotificationStore((store) => store.notifications);
  // Until the query has answered, the feed consists of the local entries alone.
  const items = useMemo(() => mergeNotificationFeed(data?.items ?? [], entries), [data, entries]);
  const unreadCount = useMemo(() => countUnread(items), [items]);
  const { mutate: update } = useEntityUpdate('notifications');
  // The cached page is changed before the write, without keeping a copy for undoing it. The
  // refresh after success or failure brings the server's state back instead, so a failed write
  // shows as unread again.
  const { mutate: markAllRead } = useMutation({
    mutationFn: markRead,
    // At once, since writing a long list takes a while.
    onMutate: () =>
      cache.setQueryData<typeof data>(
        queryKey,
        (page) => page && { ...page, items: page.items.map((row) => ({ ...row, is_read: true })) },
      ),
    onSettled: () => invalidateEntityQueries(cache, 'notifications'),
  });
  // Read without subscribing, as it serves for the store's actions; the entries themselves come
  // from the subscription above.
  const local = useNotificationStore.getState();

  function markAsRead({ id, source, read }: FeedItem): void {
    if (read) return;
    if (source === 'local') local.markAsRead(id);
    else update({ id, updates: { is_read: true } });
  }

  return {
    items,
    unreadCount,
    /** The server holds older rows than the feed lists. */
    hasOlder: (data?.total ?? 0) > FEED_SERVER_LIMIT,
    isLoading,
    error,
    refetch,
    markAsRead,
    // Local entries change at once in the store. On the server this covers the unread rows in the
    // feed, so older ones beyond its limit keep their state, and with none unread no write is
    // sent.
    markAllAsRead(): void {
      local.markAllAsRead();
      const unread = items.filter(({ source, read }) => source === 'server' && !read);
      if (unread.length > 0) markAllRead(unread.map(({ id }) => id));
    },
    // Server rows can't be dismissed: for them this does nothing.
    dismiss({ id, source }: FeedItem): void {
      if (source === 'local') local.remove(id);
    },
    hasDismissable: items.some(({ source }) => source === 'local'),
    clearLocal: local.clearAll,
  };
}

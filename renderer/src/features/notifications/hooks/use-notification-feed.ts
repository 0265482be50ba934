import { useEffect, useMemo } from 'react';
import { useEntityUpdate } from '@/hooks/use-entity';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { whereEquals } from '@/lib/query/filters';
import { queryKeys } from '@/lib/query/keys';
import { refreshReads } from '@/lib/query/refresh-reads';
import { useQueryClient } from '@/lib/query/view-query';
import { useAuthStore } from '@/stores/auth-store';
import { countUnread, type FeedItem, mergeNotificationFeed } from '../lib/notification-feed';
import { useNotificationStore } from '../lib/notification-store';

const FEED_SERVER_LIMIT = 200;

export type NotificationFeed = ReturnType<typeof useNotificationFeed>;

/** Every surface calls this, and all share one query. */
export function useNotificationFeed() {
  const userId = useAuthStore((auth) => auth.userId);
  const cache = useQueryClient();
  const { data, isLoading, error, refetch } = useIpcQuery(
    queryKeys.notifications.recipient(userId),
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
  useEffect(() => {
    const refresh = () => void refreshReads(cache, [queryKeys.notifications.recipient(userId)]);
    const releases = [
      ipc.chat.onNotificationHint(refresh),
      ipc.chat.onSyncChanges('notifications', refresh),
    ];
    return () => {
      for (const release of releases) release();
    };
  }, [cache, userId]);

  const entries = useNotificationStore((store) => store.notifications);
  const items = useMemo(() => mergeNotificationFeed(data?.items ?? [], entries), [data, entries]);
  const unreadCount = useMemo(() => countUnread(items), [items]);
  const { mutate: update } = useEntityUpdate('notifications');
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
    markAllAsRead(): void {
      local.markAllAsRead();
      for (const item of items) if (item.source === 'server') markAsRead(item);
    },
    dismiss({ id, source }: FeedItem): void {
      if (source === 'local') local.remove(id);
    },
    hasDismissable: items.some(({ source }) => source === 'local'),
    clearLocal: local.clearAll,
  };
}

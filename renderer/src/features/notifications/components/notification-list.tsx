/*
 * Turns the feed into rows, or into a loading, error or empty state, and ties each row's actions
 * back to the feed.
 */
import { useTranslation } from 'react-i18next';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { NoticeState } from '@/components/ui/notice-state';
import type { NotificationFeed } from '../hooks/use-notification-feed';
import { openNotification } from '../lib/open-notification';
import { NotificationRow, type NotificationRowProps } from './notification-row';

interface NotificationListProps extends Pick<NotificationRowProps, 'density'> {
  feed: NotificationFeed;
  /**
   * Without a limit, `slice(0, undefined)` keeps the whole list.
   */
  limit?: number;
  onOpened?: () => void;
}

/** The feed's rows, or why there are none. */
export function NotificationList({ feed, density, limit, onOpened }: NotificationListProps) {
  const { t } = useTranslation();
  if (feed.isLoading) return <LoadingState />;
  // Comes before the empty check, so that a failed load isn't reported as having no notifications.
  if (feed.error) {
    return (
      <ErrorState
        title={t('notifications.loadError')}
        error={feed.error}
        onRetry={feed.refetch}
        className="py-10"
      />
    );
  }
  if (feed.items.length === 0) {
    return (
      <NoticeState
        icon="bell"
        title={t('notifications.emptyTitle')}
        description={t('notifications.emptyDescription')}
        className="py-10"
      />
    );
  }
  // Only local items get `onDismiss`; for the others the row draws no such button.
  return (
    <ul>
      {feed.items.slice(0, limit).map((item) => (
        <li key={item.key}>
          <NotificationRow
            item={item}
            density={density}
            onClick={() => {
              feed.markAsRead(item);
              // Not awaited, so `onOpened` runs without waiting for the target; in the popover
              // that closes it at once.
              void openNotification(item);
              onOpened?.();
            }}
            onMarkRead={() => feed.markAsRead(item)}
            onDismiss={item.source === 'local' ? () => feed.dismiss(item) : undefined}
          />
        </li>
      ))}
    </ul>
  );
}

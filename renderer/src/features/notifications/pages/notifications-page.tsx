/*
 * Lays out the full list of notifications under a header with counts and bulk actions. A single
 * feed object supplies both header and list, so the two can't disagree about what is unread.
 */
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { Button } from '@/components/ui/button';
import { UIcon } from '@/components/ui/uicon';
import { NotificationList } from '../components/notification-list';
import { useNotificationFeed } from '../hooks/use-notification-feed';

export function NotificationsPage() {
  const { t } = useTranslation();
  const feed = useNotificationFeed();
  const { items, unreadCount: unread } = feed;
  // Without this check a feed that is still loading or has failed could be announced as "Nothing
  // new". Subtitle and actions are withheld until it holds.
  const isKnown = !feed.isLoading && !feed.error;
  // Twelve items with three unread give "12 listed · 3 unread".
  const summary =
    items.length > 0
      ? t('notifications.summary', { total: items.length, unread })
      : t('notifications.subtitleEmpty');
  // Each button appears only while it has something to act on.
  const actions = (
    <>
      {feed.hasDismissable && (
        <Button variant="ghost" onClick={feed.clearLocal}>
          {t('notifications.clearLocal')}
        </Button>
      )}
      {unread > 0 && (
        <Button variant="secondary" onClick={feed.markAllAsRead}>
          <UIcon name="checkmark" />
          {t('notifications.markAllRead')}
        </Button>
      )}
    </>
  );
  return (
    <PageFrame
      title={t('nav.notifications')}
      subtitle={isKnown && summary}
      actions={isKnown && actions}
      className="max-w-rows pt-2"
    >
      <div className="-ml-4">
        <NotificationList feed={feed} density="full" />
      </div>
      {feed.hasOlder && <p className="text-foreground-muted">{t('notifications.hasOlder')}</p>}
    </PageFrame>
  );
}

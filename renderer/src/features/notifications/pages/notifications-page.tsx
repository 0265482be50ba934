import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { PageHeader } from '@/components/ui/page-header';
import { UIcon } from '@/components/ui/uicon';
import { NotificationList } from '../components/notification-list';
import { useNotificationFeed } from '../hooks/use-notification-feed';

export function NotificationsPage() {
  const { t } = useTranslation();
  const feed = useNotificationFeed();
  const { items, unreadCount: unread } = feed;
  const summary =
    items.length > 0
      ? t('notifications.summary', { total: items.length, unread })
      : t('notifications.subtitleEmpty');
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
    <div className="px-6 pb-6">
      {!feed.isLoading && !feed.error && (
        <PageHeader title={t('nav.notifications')} subtitle={summary} actions={actions} />
      )}
      <div className="-ml-4 pt-2">
        <NotificationList feed={feed} density="full" />
      </div>
      {feed.hasOlder && <p className="pt-3 text-foreground-muted">{t('notifications.hasOlder')}</p>}
    </div>
  );
}

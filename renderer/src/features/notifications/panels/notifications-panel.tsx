/*
 * Shows the notification feed as a compact list that scrolls within the height its container
 * leaves it.
 */
import { NotificationList } from '../components/notification-list';
import { useNotificationFeed } from '../hooks/use-notification-feed';

export function NotificationsPanel() {
  const feed = useNotificationFeed();
  return (
    <div className="min-h-0 flex-1 overflow-y-auto p-1">
      <NotificationList feed={feed} density="compact" />
    </div>
  );
}

/*
 * Draws the line at the bottom of the window from the sync store: connection, age of the data,
 * transfer or waiting changes, refused changes and the first synchronisation. The spinner and the
 * waiting count exclude each other, while the count of unsent changes appears beside either. A
 * flexible gap then pushes the notification centre and the shortcut hints to the right.
 */
import { useTranslation } from 'react-i18next';
import { Spinner } from '@/components/ui/spinner';
import { NotificationCenter } from '@/features/notifications/components/notification-center';
import { cn } from '@/lib/cn';
import { formatDateTime } from '@/lib/format';
import { formatShortcut } from '@/lib/input/shortcut';
import { useSyncStore } from '@/stores/sync-store';

/** Whether the server can be reached, and what still has to get there. */
export function StatusBar() {
  const { t } = useTranslation();
  // Taken without a selector, so any change in the sync store renders the bar again.
  const { isOnline, isSyncing, initialSyncComplete, pendingCount, unsentCount, mirrorAsOf } =
    useSyncStore();
  // The pending count includes the unsent ones, which have their own text below. With 3 pending
  // and 1 unsent, the bar says 2 and 1, not 3 and 1.
  const waiting = pendingCount - unsentCount;
  // A pass whose requests hang lasts for minutes, in which the count matters most.
  const isTransferring = isSyncing && isOnline;
  // Online with a sync running, the spinner shows and the waiting count is hidden. Offline with
  // the sync still marked as running, the count shows instead. With nothing waiting, neither a
  // zero nor a placeholder is drawn.
  return (
    <footer className="flex h-7 shrink-0 items-center gap-4 border-hairline border-t px-3 text-2xs text-foreground-muted">
      <span className="flex items-center gap-2">
        <span className={cn('size-2 rounded-full', isOnline ? 'bg-success' : 'bg-danger')} />
        {t(isOnline ? 'common.online' : 'common.offline')}
      </span>
      {/* Without it, whatever clients have logged since would read as missed. */}
      {!isOnline && mirrorAsOf && (
        <span className="figures">
          {t('shell.status.dataAsOf', { time: formatDateTime(mirrorAsOf) })}
        </span>
      )}
      {isTransferring && (
        <span className="flex items-center gap-2">
          <Spinner size="sm" label={t('common.syncing')} className="size-3" />
          <span aria-hidden>{t('common.syncing')}</span>
        </span>
      )}
      {!isTransferring && waiting > 0 && (
        <span className="figures">{t('common.pending', { count: waiting })}</span>
      )}
      {unsentCount > 0 && (
        <span className="figures text-warning-ink">
          {t('sync.unsent.count', { count: unsentCount })}
        </span>
      )}
      {!initialSyncComplete && <span>{t('common.initialSync')}</span>}
      <span className="flex-1" />
      <NotificationCenter />
      <span>{t('shell.status.commandPalette', { keys: formatShortcut('ctrl+k') })}</span>
      <span>{t('shell.status.toggleSidebar', { keys: formatShortcut('ctrl+b') })}</span>
    </footer>
  );
}

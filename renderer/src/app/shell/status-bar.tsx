import { useTranslation } from 'react-i18next';
import { Spinner } from '@/components/ui/spinner';
import { cn } from '@/lib/cn';
import { useSyncStore } from '@/stores/sync-store';

/** Whether the server can be reached, and what still has to get there. */
export function StatusBar() {
  const { t } = useTranslation();
  const { isOnline, isSyncing, pendingCount, unsentCount } = useSyncStore();
  const waiting = pendingCount - unsentCount;
  return (
    <footer className="flex h-7 shrink-0 items-center gap-4 border-hairline border-t px-3 text-2xs text-foreground-muted">
      <span className="flex items-center gap-2">
        <span className={cn('size-2 rounded-full', isOnline ? 'bg-success' : 'bg-danger')} />
        {t(isOnline ? 'common.online' : 'common.offline')}
      </span>
      {isSyncing && <Spinner size="sm" label={t('common.syncing')} />}
      {!isSyncing && waiting > 0 && (
        <span className="figures">{t('common.pending', { count: waiting })}</span>
      )}
      {unsentCount > 0 && (
        <span className="figures text-warning-ink">
          {t('sync.unsent.count', { count: unsentCount })}
        </span>
      )}
    </footer>
  );
}

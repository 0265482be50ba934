/*
 * Shows its children while the server counts as reachable, and otherwise a notice with a retry
 * button. Two signals must agree: the sync store's online flag and the connectivity query.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, NoticeState } from '@/components/ui';
import { useSyncStore } from '@/stores/sync-store';
import { useAnalyticsConnectivity } from '../hooks/use-analytics-connectivity';

/** For jobs and presets only: whatever is computed from the mirror works offline. */
export function AnalyticsOfflineGuard({ children }: { children: ReactNode }) {
  const { t } = useTranslation();
  const isOnline = useSyncStore((state) => state.isOnline);
  const connectivity = useAnalyticsConnectivity();
  // Only a definite `false` blocks. While the first check is running `data` is undefined, so the
  // children appear at once instead of the notice flashing up.
  if (isOnline && connectivity.data !== false) return children;
  return (
    <NoticeState
      icon="wifi-off"
      className="py-6"
      title={t('analytics.offlineGuard.serverRequired')}
      description={t('analytics.offlineGuard.serverRequiredDesc')}
      action={
        <Button
          variant="secondary"
          size="sm"
          loading={connectivity.isFetching}
          onClick={() => void connectivity.refetch()}
        >
          {t('analytics.offlineGuard.retryConnection')}
        </Button>
      }
    />
  );
}

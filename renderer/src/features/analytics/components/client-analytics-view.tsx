/*
 * Shows a client's analytics, or the progress of computing them, or an error with a retry. A
 * separate button starts a recomputation and tells in its tooltip when the figures were last
 * updated.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, ErrorState, UIcon } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { formatDateTime } from '@/lib/format';
import { useAnalyticsProgress } from '../hooks/use-analytics-progress';
import { useClientAnalytics, useRefreshClientAnalytics } from '../hooks/use-client-analytics';

/**
 * Progress is followed only while this is mounted. Before the first report it shows 0, and 41.6 is
 * rounded to 42.
 */
function Computing({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  const { progress } = useAnalyticsProgress({ kind: 'client', clientId });
  const percent = Math.round(progress?.percent ?? 0);
  return <LoadingState message={t('analytics.clientPage.computing', { percent })} />;
}

interface ClientAnalyticsViewProps {
  clientId: string;
  /**
   * Called only with figures at hand, so callers need no check for missing data.
   */
  children: (analytics: ClientAnalytics) => ReactNode;
}

/** A client's figures once they are there. A superseded query has neither data nor an error. */
export function ClientAnalyticsView({ clientId, children }: ClientAnalyticsViewProps) {
  const { t } = useTranslation();
  const { data, error, isFetching, refetch } = useClientAnalytics(clientId);
  // Data comes first on purpose: during a refetch, or after a failed one, the earlier figures stay
  // visible.
  if (data) return children(data);
  if (isFetching) return <Computing clientId={clientId} />;
  // Without an error object the interrupted message stands in, so the retry button is still
  // offered.
  const reason = error ? { error } : { message: t('analytics.clientPage.interrupted') };
  return <ErrorState {...reason} onRetry={() => void refetch()} />;
}

export function RefreshAnalytics({
  analytics: { clientId, lastUpdated },
}: {
  analytics: ClientAnalytics;
}) {
  const { t } = useTranslation();
  const refresh = useRefreshClientAnalytics();
  return (
    <Button
      variant="ghost"
      size="sm"
      title={t('analytics.clientPage.updated', { time: formatDateTime(lastUpdated) })}
      loading={refresh.isPending}
      onClick={() => refresh.mutate({ clientId })}
    >
      <UIcon name="refresh" size={14} />
      {t('analytics.clientPage.refresh')}
    </Button>
  );
}

import type { ShownClients } from '@shared/analytics/fewer-clients';
import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ReportPage } from '@/components/report/report-layout';
import { Button } from '@/components/ui/button';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { UIcon } from '@/components/ui/uicon';
import { useAnalyticsProgress } from '@/features/analytics/hooks/use-analytics-progress';
import {
  usePortfolioMetrics,
  useRefreshPortfolioMetrics,
} from '@/features/analytics/hooks/use-portfolio-metrics';
import { enumLabel } from '@/lib/enum-label';
import { formatPercent } from '@/lib/format';
import { formatDateTime } from '@/lib/format/dates';
import { useAuthStore } from '@/stores/auth-store';
import { useIsMirrorWhole } from '@/stores/sync-store';
import { ANALYTICS_ERROR_TITLE_KEY } from '../lib/portfolio';

interface PortfolioPageProps {
  title: string;
  subtitle?: string;
  /** Whose figures the page needs beside those of all; everybody's when absent. */
  clients?: ShownClients;
  /** Cards with their own data, which stay when the portfolio fails. */
  independent?: ReactNode;
  /** The page without its figures, shown once their computation takes a while. */
  pending?: ReactNode;
  children: (portfolio: PortfolioMetrics) => ReactNode;
}

/** A page on the signed-in user's portfolio, with its progress, failure and refresh. */
export function PortfolioPage({
  title,
  subtitle,
  clients,
  independent,
  pending,
  children,
}: PortfolioPageProps) {
  const { t } = useTranslation();
  const { userId, companyId } = useAuthStore();
  const { data, error, isFetching, refetch } = usePortfolioMetrics(
    userId,
    companyId,
    clients && { clients },
  );
  const refresh = useRefreshPortfolioMetrics();

  const actions = (
    <>
      {(data || pending) && <PortfolioState portfolio={data} isRefreshing={isFetching} />}
      <Button
        variant="secondary"
        size="sm"
        loading={refresh.isPending}
        onClick={() => userId && companyId && refresh.mutate({ trainerId: userId, companyId })}
      >
        {!refresh.isPending && <UIcon name="refresh" size={14} />}
        {t('analytics.portfolio.refresh')}
      </Button>
    </>
  );

  return (
    <ReportPage title={title} subtitle={subtitle} actions={actions}>
      {error && !data ? (
        <>
          <ErrorState
            title={t(ANALYTICS_ERROR_TITLE_KEY)}
            error={error}
            onRetry={refetch}
            retryDisabled={isFetching}
            className="py-12"
          />
          {independent}
        </>
      ) : (
        <PortfolioContent pending={pending}>{data && children(data)}</PortfolioContent>
      )}
    </ReportPage>
  );
}

/** What the figures are waiting for, or how far their computation is, while it says so. */
function useProgressText(): string | undefined {
  const { t } = useTranslation();
  const isMirrorWhole = useIsMirrorWhole();
  const { userId: trainerId, companyId } = useAuthStore();
  const { progress } = useAnalyticsProgress({ kind: 'portfolio', trainerId, companyId });
  if (!isMirrorWhole) return t('common.initialSync');
  if (!progress) return undefined;
  return `${enumLabel(t, 'portfolioStage', progress.stage)} · ${formatPercent(progress.percent)}`;
}

/**
 * The page with its figures or, once their computation takes a while, without them. Both have one
 * place, so that an open list and the focus stay when the figures arrive.
 */
function PortfolioContent({
  pending,
  children,
}: Pick<PortfolioPageProps, 'pending'> & { children: ReactNode }) {
  const progress = useProgressText();
  return children || (progress && pending) || <LoadingState icon="chart-bar" message={progress} />;
}

interface PortfolioStateProps {
  portfolio: PortfolioMetrics | undefined;
  isRefreshing: boolean;
}

/** As of when the figures are, and whether newer ones are on their way. */
function PortfolioState({ portfolio, isRefreshing }: PortfolioStateProps) {
  const { t } = useTranslation();
  const progress = useProgressText();
  const updated =
    portfolio && t('analytics.portfolio.updated', { at: formatDateTime(portfolio.lastUpdated) });
  return (
    <span className="text-2xs text-foreground-subtle" data-refreshing={isRefreshing || undefined}>
      {[updated, progress].filter(Boolean).join(' · ')}
    </span>
  );
}

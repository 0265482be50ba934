/*
 * Submits a company-wide analytics job, follows it by id and hands the checked result to a render
 * function. The submission is a query keyed by job type and range, so its answer is cached like a
 * read. The id it returns feeds a second hook, whose newer state of the job replaces the submitted
 * one. Nothing is submitted before a client anchor is known. What shows is decided in a fixed
 * order: result, failure, no clients, loading, then the banner of a running job.
 */
import { isActiveJob } from '@shared/analytics/job-status';
import { addDays, HOUR_MS } from '@shared/days/civil-day';
import { formatDateTime, todayLocalKey } from '@shared/text/format-date';
import { type ReactNode, useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import type { z } from 'zod';
import { LinkButton } from '@/components/report/report-layout';
import { EmptyState } from '@/components/ui/empty-state';
import { ErrorState } from '@/components/ui/error-state';
import { LoadingState } from '@/components/ui/loading-state';
import { AnalyticsOfflineGuard } from '@/features/analytics/components/analytics-offline-guard';
import { JobStatusBanner } from '@/features/analytics/components/job-status-banner';
import {
  useAnalyticsJob,
  useSubmitAnalyticsJob,
} from '@/features/analytics/hooks/use-analytics-jobs';
import { useCompanyClientAnchor } from '@/features/analytics/hooks/use-portfolio-analytics';
import { useClients } from '@/hooks/use-clients';
import { hasStatus } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useQuery } from '@/lib/query/view-query';

const CONFIGS = {
  cohort: (months: number) => ({ months }),
  // Both ends count as days of the range, hence the 1: for 30 days ending on 2026-04-30 the start
  // is 29 days earlier, 2026-04-01.
  funnel(days: number) {
    const endDate = todayLocalKey();
    return { startDate: addDays(endDate, 1 - days), endDate, groupBy: 'trainer' };
  },
};

interface CompanyJobProps<Result> {
  jobType: keyof typeof CONFIGS;
  range: number;
  schema: z.ZodType<Result>;
  children: (result: Result) => ReactNode;
}

/** Runs one of the server's company-wide jobs, and shows its state. */
export const CompanyJob = <Result,>(props: CompanyJobProps<Result>) => (
  <AnalyticsOfflineGuard>
    <Run {...props} />
  </AnalyticsOfflineGuard>
);

function Run<Result>({ jobType, range, schema, children }: CompanyJobProps<Result>) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics' });
  const clientId = useCompanyClientAnchor();
  // One row is enough: the roster only tells a failed or unfinished load from a company without
  // clients.
  const roster = useClients('', { pageSize: 1 });
  const { mutateAsync: submit } = useSubmitAnalyticsJob();
  const submission = useQuery({
    queryKey: queryKeys.analytics.staffJob(jobType, range),
    queryFn: () => {
      const config = CONFIGS[jobType](range);
      return submit({ clientId: clientId ?? '', jobType, config, forceRecompute: true });
    },
    enabled: Boolean(clientId),
    // Whatever changes, the server computes for nobody who hasn't asked.
    staleTime: 'static',
    meta: { background: true },
  });
  // A manual refetch ignores `enabled`, so without an anchor it has to go to the roster, or a job
  // would be submitted with no client id.
  const { refetch } = clientId ? submission : roster;
  // A request already under way is kept, so a second click during it doesn't submit another job.
  const refresh = () => void refetch({ cancelRefetch: false });
  const submitted = submission.data?.job;
  const followed = useAnalyticsJob(submitted?.id);
  const job = followed.data ?? submitted;
  // The server keeps a job for a day. Whoever comes back later still waits for the report. One that is
  // missing at once would be so again, and again.
  const wasKept = followed.errorUpdatedAt - submission.dataUpdatedAt > HOUR_MS;
  // A 404 five minutes after submission stays an error, while one after two hours submits the job
  // anew. The new submission moves `dataUpdatedAt` forward, which ends the condition and prevents
  // a loop.
  const isForgotten = wasKept && hasStatus(followed.error, 404) && (!job || isActiveJob(job));
  useEffect(() => {
    if (isForgotten) void refetch({ cancelRefetch: false });
  }, [isForgotten, refetch]);
  const error = clientId
    ? (submission.error ?? (isForgotten ? null : followed.error))
    : roster.error;
  // A result the schema rejects becomes undefined, and the finished job then shows as failed
  // below.
  const result = job?.status === 'completed' && schema.safeParse(job.result ?? {}).data;

  if (result)
    return (
      <>
        <p className="flex items-baseline justify-end gap-3 pt-2 text-2xs text-foreground-subtle">
          {t('portfolio.updated', { at: formatDateTime(job.createdAt) })}
          <LinkButton onClick={refresh}>{t('portfolio.refresh')}</LinkButton>
        </p>
        {children(result)}
      </>
    );
  if (error || (job && !isActiveJob(job)))
    return (
      <ErrorState
        title={t('companyJob.failedTitle')}
        message={job?.status === 'cancelled' ? t('companyJob.cancelledDesc') : ''}
        error={error ?? job?.errorMessage}
        onRetry={refresh}
        className="py-12"
      />
    );
  if (!job && !clientId && !roster.isLoading)
    return (
      <EmptyState
        icon="users"
        title={t('companyJob.noClientsTitle')}
        description={t('companyJob.noClientsDesc')}
        className="py-12"
      />
    );
  if (!job) return <LoadingState />;
  return (
    <div className="flex justify-center py-12">
      <JobStatusBanner job={job} />
    </div>
  );
}

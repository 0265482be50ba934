import type { AnalyticsJobConfig } from '@shared/analytics/analytics-jobs';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { z } from 'zod';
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
import { queryKeys } from '@/lib/query/keys';
import { useQuery } from '@/lib/query/view-query';

interface CompanyJobProps<Result> {
  jobType: 'cohort' | 'funnel';
  config: AnalyticsJobConfig;
  schema: z.ZodType<Result>;
  children: (result: Result) => ReactNode;
}

/** Runs one of the server's company-wide jobs, and shows its state. */
export const CompanyJob = <Result,>(props: CompanyJobProps<Result>) => (
  <AnalyticsOfflineGuard>
    <Run {...props} />
  </AnalyticsOfflineGuard>
);

function Run<Result>({ jobType, config, schema, children }: CompanyJobProps<Result>) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.companyJob' });
  const clientId = useCompanyClientAnchor();
  const { mutateAsync: submit } = useSubmitAnalyticsJob();
  const submission = useQuery({
    queryKey: queryKeys.analytics.staffJob(jobType, config),
    queryFn: async () => (await submit({ clientId: clientId ?? '', jobType, config })).job,
    enabled: Boolean(clientId),
    // It is submitted again when a contract changes or the day turns.
    staleTime: Infinity,
    meta: { background: true },
  });
  const submitted = submission.data;
  const onRetry = () => void submission.refetch();
  const followed = useAnalyticsJob(submitted?.id);
  const job = followed.data ?? submitted;
  const error = submission.error ?? followed.error;

  if (job?.status === 'completed') {
    const result = schema.safeParse(job.result ?? {});
    return result.success ? (
      children(result.data)
    ) : (
      <ErrorState onRetry={onRetry} className="py-12" />
    );
  }
  if (error) return <ErrorState error={error} onRetry={onRetry} className="py-12" />;
  if (!job && !clientId) return <WithoutAnchor />;
  if (!job) return <LoadingState />;
  if (job.status === 'cancelled')
    return (
      <ErrorState
        title={t('cancelledTitle')}
        message={t('cancelledDesc')}
        onRetry={onRetry}
        className="py-12"
      />
    );
  if (job.status === 'failed')
    return (
      <ErrorState
        title={t('failedTitle')}
        error={job.errorMessage}
        onRetry={onRetry}
        className="py-12"
      />
    );
  return (
    <div className="flex justify-center py-12">
      <JobStatusBanner job={job} />
    </div>
  );
}

/** Only a roster that has loaded can tell that the company has no clients. */
function WithoutAnchor() {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.companyJob' });
  const { isLoading, error, refetch } = useClients('', { pageSize: 1 });
  if (error) return <ErrorState error={error} onRetry={refetch} className="py-12" />;
  if (isLoading) return <LoadingState />;
  return (
    <EmptyState
      icon="users"
      title={t('noClientsTitle')}
      description={t('noClientsDesc')}
      className="py-12"
    />
  );
}

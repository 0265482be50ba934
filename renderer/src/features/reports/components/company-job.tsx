import type { AnalyticsJob, AnalyticsJobConfig } from '@shared/analytics/analytics-jobs';
import { type ReactNode, useEffect, useRef, useState } from 'react';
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
import { useLocalToday } from '@/hooks/use-client-day';
import { useClients } from '@/hooks/use-clients';

interface CompanyJobProps<Result> {
  jobType: 'cohort' | 'funnel';
  config: AnalyticsJobConfig;
  schema: z.ZodType<Result>;
  children: (result: Result) => ReactNode;
}

/** Runs one of the server's company-wide jobs, once a day for each configuration, and shows its state. */
export function CompanyJob<Result>(props: CompanyJobProps<Result>) {
  const [attempt, setAttempt] = useState(0);
  const today = useLocalToday();
  return (
    <Attempt
      key={JSON.stringify([props.config, today, attempt])}
      {...props}
      onRetry={() => setAttempt(attempt + 1)}
    />
  );
}

interface AttemptProps<Result> extends CompanyJobProps<Result> {
  onRetry: () => void;
}

function Attempt<Result>(props: AttemptProps<Result>) {
  // Outside the guard, so that a lost connection does not take the report with it.
  const [submitted, setSubmitted] = useState<AnalyticsJob>();
  return (
    <AnalyticsOfflineGuard>
      <Run {...props} submitted={submitted} onSubmitted={setSubmitted} />
    </AnalyticsOfflineGuard>
  );
}

interface RunProps<Result> extends AttemptProps<Result> {
  submitted: AnalyticsJob | undefined;
  onSubmitted: (job: AnalyticsJob) => void;
}

function Run<Result>({
  jobType,
  config,
  schema,
  children,
  onRetry,
  submitted,
  onSubmitted,
}: RunProps<Result>) {
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.companyJob' });
  const clientId = useCompanyClientAnchor();
  const { mutateAsync: submit } = useSubmitAnalyticsJob();
  const [refusal, setRefusal] = useState<unknown>();
  const hasSubmitted = useRef(submitted !== undefined);
  useEffect(() => {
    if (!clientId || hasSubmitted.current) return;
    hasSubmitted.current = true;
    submit({ clientId, jobType, config }).then(({ job }) => onSubmitted(job), setRefusal);
  }, [clientId, jobType, config, submit, onSubmitted]);
  const followed = useAnalyticsJob(submitted?.id);
  const job = followed.data ?? submitted;
  const error = refusal ?? followed.error;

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

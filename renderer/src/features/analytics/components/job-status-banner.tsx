/*
 * Tells the user how a job stands, with a spinner while it is active and an error with an optional
 * retry once it has failed.
 */
import type { AnalyticsJob } from '@shared/analytics/analytics-jobs';
import { isActiveJob } from '@shared/analytics/job-status';
import { useTranslation } from 'react-i18next';
import { Button, Spinner, UIcon } from '@/components/ui';
import { jobTypeName } from '../lib/job-labels';

interface JobStatusBannerProps {
  job: Pick<AnalyticsJob, 'status' | 'jobType' | 'errorMessage'>;
  /**
   * Without it a failed job shows its message but no button.
   */
  onRetry?: () => void;
}

/** Shows a job that is waiting, running or has failed. */
export function JobStatusBanner({ job, onRetry }: JobStatusBannerProps) {
  const { t } = useTranslation();
  // Among active jobs only "pending" reads as queued; another active status reads as computing.
  if (isActiveJob(job)) {
    return (
      <div role="status" className="flex items-center gap-3">
        <Spinner size="sm" />
        <div>
          <p className="font-medium">
            {t(`analytics.explorer.${job.status === 'pending' ? 'queued' : 'computing'}`)}
          </p>
          <p className="text-2xs text-foreground-muted">
            {t('analytics.explorer.jobProcessing', { type: jobTypeName(t, job.jobType) })}
          </p>
        </div>
      </div>
    );
  }
  // Finished jobs that did not fail draw nothing, so a caller can place the banner above a result
  // without a condition.
  if (job.status !== 'failed') return null;
  // The fallback text also replaces an empty error message, not just an absent one. The alert role
  // makes screen readers announce a failure at once, whereas the status role above waits for a
  // pause.
  return (
    <div role="alert" className="flex items-center gap-3">
      <UIcon name="close-circle" className="text-danger-ink" />
      <div className="min-w-0">
        <p className="font-medium">{t('analytics.explorer.jobFailed')}</p>
        <p className="text-2xs text-foreground-muted">
          {job.errorMessage || t('analytics.explorer.unknownError')}
        </p>
      </div>
      {onRetry && (
        <Button variant="secondary" size="sm" onClick={onRetry}>
          {t('common.retry')}
        </Button>
      )}
    </div>
  );
}

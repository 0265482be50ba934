/*
 * Shows a button with the number of active analytics jobs and, when opened, a popover that lists
 * the jobs. Fetched jobs are copied from the query into a shared store, and the list and both
 * counts are drawn from the store rather than from the query. The open flag lives in that store
 * too, so opening and closing go through its actions. Cancelling runs the other way: a row passes
 * its job id up to a single mutation shared by the rows.
 */
import type { AnalyticsJob } from '@shared/analytics/analytics-jobs';
import { type AnalyticsJobStatus, isActiveJob } from '@shared/analytics/job-status';
import { isOneOf } from '@shared/core/guards';
import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Button, ErrorState, Spinner, UIcon } from '@/components/ui';
import type { BadgeVariant } from '@/components/ui/badge';
import { GlyphButton } from '@/components/ui/glyph-button';
import { PopoverCard } from '@/components/ui/popover-card';
import type { IconName } from '@/components/ui/uicon';
import { useViewActive } from '@/lib/query/view-activity';
import { useAnalyticsJobsStore } from '@/stores/analytics-jobs-store';
import { useAnalyticsJobs, useCancelAnalyticsJob } from '../../hooks/use-analytics-jobs';
import { jobAge, jobTypeName } from '../../lib/job-labels';

/**
 * The as const keeps the literal types, so that isOneOf can narrow a job's status to one of them.
 * A new status has to be added here as well, or its rows show as unknown.
 */
const STATUSES = ['pending', 'running', 'completed', 'failed', 'cancelled'] as const;

/**
 * The Record type demands an entry for each status, and unknown covers values outside STATUSES.
 * Each entry is the badge variant followed by the icon name.
 */
const LOOKS: Record<AnalyticsJobStatus | 'unknown', readonly [BadgeVariant, IconName]> = {
  pending: ['info', 'clock'],
  running: ['warning', 'spinner'],
  completed: ['success', 'check-circle'],
  failed: ['danger', 'close-circle'],
  cancelled: ['muted', 'minus'],
  unknown: ['muted', 'help'],
};

/**
 * Only a pending row gets the cancel button; a running one shows a spinner and has to finish.
 */
function JobRow({ job, onCancel }: { job: AnalyticsJob; onCancel: (jobId: string) => void }) {
  const { t } = useTranslation();
  const status = isOneOf(STATUSES, job.status) ? job.status : 'unknown';
  const [variant, icon] = LOOKS[status];
  const name = jobTypeName(t, job.jobType);
  // Empty parts are dropped before joining, so a job without an error shows just its age, with no
  // dangling dash. With an error it reads like “5m ago — Timeout”. The age is taken at render time
  // and moves on only when the row renders again.
  const facts = [jobAge(t, job.createdAt, Date.now()), job.errorMessage]
    .filter(Boolean)
    .join(' — ');
  return (
    <li className="flex h-13 items-center gap-3 px-3">
      {status === 'running' ? (
        <Spinner size="sm" />
      ) : (
        <UIcon name={icon} className="text-foreground-muted" />
      )}
      <div className="min-w-0 flex-1">
        <p className="flex items-center gap-2">
          <span title={name} className="truncate font-medium">
            {name}
          </span>
          <Badge variant={variant}>{t(`analytics.jobPanel.status.${status}`)}</Badge>
        </p>
        <p title={facts} className="truncate text-2xs text-foreground-muted">
          {facts}
        </p>
      </div>
      {status === 'pending' && (
        <GlyphButton
          icon="close"
          label={t('analytics.jobPanel.cancelJob')}
          onClick={() => onCancel(job.id)}
        />
      )}
    </li>
  );
}

/** The user's recent jobs; a queued one can be cancelled. */
export function AnalyticsJobPanel() {
  const { t } = useTranslation();
  const { data, error, refetch } = useAnalyticsJobs();
  const cancel = useCancelAnalyticsJob();
  const { jobs, panelOpen, setJobs, clearCompleted, setPanelOpen, togglePanel } =
    useAnalyticsJobsStore();
  const anchorRef = useRef<HTMLButtonElement>(null);
  // The flag is shared by the explorers of all tabs.
  const isOpen = useViewActive() && panelOpen;
  const close = () => setPanelOpen(false);
  // While nothing has been fetched, data is undefined and the jobs already in the store stay. An
  // empty list is truthy, so it does get through and replaces them.
  useEffect(() => {
    if (data) setJobs(data);
  }, [data, setJobs]);

  // Whatever isActiveJob rejects counts as done. Five jobs with two active give a badge of 2 on
  // the button and “Clear (3)” in the popover; at zero, each of these is hidden.
  const active = jobs.filter(isActiveJob).length;
  const done = jobs.length - active;
  return (
    <>
      <Button
        ref={anchorRef}
        variant="secondary"
        title={t('analytics.jobPanel.analyticsJobs')}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={togglePanel}
        className="relative"
      >
        <UIcon name="server-rack-2" size={14} />
        {t('analytics.jobPanel.jobs')}
        {active > 0 && (
          <Badge variant="accent" className="absolute -top-2 -right-2">
            {active}
          </Badge>
        )}
      </Button>
      {isOpen && (
        <PopoverCard
          aria-label={t('analytics.jobPanel.queueTitle')}
          anchorRef={anchorRef}
          onClose={close}
          maxHeight={400}
          className="w-80"
        >
          <header className="sticky top-0 flex h-11 items-center gap-1 border-hairline border-b bg-floating px-3">
            <h3 className="mr-auto font-semibold">{t('analytics.jobPanel.queueTitle')}</h3>
            {done > 0 && (
              <Button
                variant="ghost"
                size="sm"
                title={t('analytics.jobPanel.clearCompletedTitle')}
                onClick={clearCompleted}
              >
                {t('analytics.jobPanel.clearCount', { count: done })}
              </Button>
            )}
            <GlyphButton icon="close" label={t('common.close')} onClick={close} />
          </header>
          {error && <ErrorState variant="compact" error={error} onRetry={() => void refetch()} />}
          {!error && jobs.length === 0 && (
            <p className="p-3 text-foreground-muted">{t('analytics.jobPanel.noRecentJobs')}</p>
          )}
          <ul>
            {jobs.map((job) => (
              <JobRow key={job.id} job={job} onCancel={cancel.mutate} />
            ))}
          </ul>
        </PopoverCard>
      )}
    </>
  );
}

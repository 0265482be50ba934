/*
 * Shows how many contracts ended and were renewed within a date range, with the renewal rate and
 * the average gap. The range comes from the goal filters store, so the section follows the same
 * filter as the goals. The query and the CSV export take the same bounds, and the link to the
 * renewals tab passes them on, which keeps all three on one period.
 */
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Card } from '@/components/ui/card';
import { ErrorState } from '@/components/ui/error-state';
import { GlyphButton } from '@/components/ui/glyph-button';
import { LoadingState } from '@/components/ui/loading-state';
import { type IconName, UIcon } from '@/components/ui/uicon';
import { useContractRenewals } from '@/features/contracts/hooks/use-contracts';
import { downloadCsvExport } from '@/features/contracts/lib/download-csv-export';
import { useAction } from '@/hooks/use-action';
import { cn } from '@/lib/cn';
import { ratePercent, shortDays } from '@/lib/figures';
import { formatCalendarDate } from '@/lib/format/dates';
import { friendlyError } from '@/lib/friendly-error';
import { screenTab } from '@/lib/tabs/tab-requests';
import { openTab } from '@/stores/layout-store';
import { boundsOf, useGoalFiltersStore } from '../hooks/use-goal-filters';

export function ContractAnalyticsSection() {
  // The prefix shortens the keys used here. The tab title below is a key handed to other code,
  // outside the reach of this `t`, and therefore has to be written out in full.
  const { t } = useTranslation(undefined, { keyPrefix: 'analytics.contractSection' });
  const bounds = boundsOf(useGoalFiltersStore((state) => state.range));
  const { data, error, isFetching, refetch } = useContractRenewals(bounds);
  const exporting = useAction();
  // A missing bound becomes an empty string for the tab and the date label, where
  // `formatCalendarDate` is given a text for the open start or end. The query and the export still
  // receive the original bounds.
  const { from = '', to = '' } = bounds;

  const actions = (
    <>
      <Button
        variant="ghost"
        size="sm"
        onClick={() =>
          openTab(screenTab('contract-renewals', 'analytics.contractSection.title', { from, to }))
        }
      >
        {t('viewRenewals')}
      </Button>
      <GlyphButton
        icon="download"
        label={t('downloadCsv')}
        onClick={() => exporting.run(() => downloadCsvExport('contract-renewals', bounds))}
      />
    </>
  );

  // Error and figures do not exclude each other: if a fetch fails while data is held, the message
  // appears above the figures, and the loading state shows only when there is neither. A rate
  // means nothing without ended contracts, so an `ended_count` of 0 passes null and spreads
  // `false`, which adds no `ink`. Otherwise 0.5 is already drawn in the success colour and 0.49 in
  // the warning colour.
  return (
    <Card title={t('title')} trailing={actions}>
      <p className="mb-3 flex min-h-8 items-center text-2xs text-foreground-subtle">
        {t('windowLabel', {
          from: formatCalendarDate(from, t('fromDefault')),
          to: formatCalendarDate(to, t('toDefault')),
        })}
      </p>
      {error && (
        <ErrorState
          variant="compact"
          message={t('loadError', { message: friendlyError(error) })}
          onRetry={refetch}
          retryDisabled={isFetching}
          className="mb-3"
        />
      )}
      {!data && !error && <LoadingState />}
      {data && (
        <div className="grid grid-cols-4 gap-2">
          <Figure icon="file-x" label={t('contractsEnded')} value={data.ended_count} />
          <Figure
            icon="refresh"
            label={t('renewed')}
            value={data.renewed_count}
            ink="text-success-ink"
          />
          <Figure
            icon="chart-line"
            label={t('renewalRate')}
            value={ratePercent(data.ended_count > 0 ? data.renewal_rate : null)}
            {...(data.ended_count > 0 && {
              ink: data.renewal_rate >= 0.5 ? 'text-success-ink' : 'text-warning-ink',
            })}
          />
          <Figure icon="clock" label={t('avgGap')} value={shortDays(data.avg_renewal_gap_days)} />
        </div>
      )}
    </Card>
  );
}

function Figure({
  icon,
  label,
  value,
  ink,
}: {
  icon: IconName;
  label: string;
  value: string | number;
  /**
   * Text colour class for the value; without it the figure keeps the normal foreground colour.
   */
  ink?: string;
}) {
  return (
    <div className="text-foreground-muted">
      <UIcon name={icon} size={12} />
      <div className={cn('figures font-semibold text-base text-foreground', ink)}>{value}</div>
      <div className="text-2xs">{label}</div>
    </div>
  );
}

/*
 * Renders the cohort report: a month range chosen by the reader feeds a company job, whose result
 * is drawn as tiles, a heatmap, a table and retention curves. The range is the only state, and it
 * lives in the page component, above the job, so it outlasts whatever the job shows in place of a
 * result. The result has two halves: cohorts feeds the tiles and the table, while retention is
 * turned into curves that feed the charts.
 */
import {
  type CohortBucket,
  type CohortResult,
  cohortResultSchema,
} from '@shared/analytics/company-jobs';
import { sum } from '@shared/core/numbers';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { RetentionHeatmap } from '@/components/charts';
import { RangeSelect } from '@/components/report/range-select';
import { CardRow, ReportPage, TileRow } from '@/components/report/report-layout';
import { type ReportColumn, ReportTable } from '@/components/report/report-table';
import { Card } from '@/components/ui/card';
import { KpiTile } from '@/components/ui/kpi-tile';
import { NoticeState } from '@/components/ui/notice-state';
import { isSmallCohort, MIN_COHORT_CLIENTS, retentionInk } from '@/features/analytics/lib/grading';
import { cn } from '@/lib/cn';
import { shareOf } from '@/lib/figures';
import { formatNumber, formatPercent } from '@/lib/format';
import { CohortRetentionOverlay, RetentionCurve } from '../components/cohort-retention';
import { CompanyJob } from '../components/company-job';
import { curvesOf, monthName } from '../lib/cohort-curves';

const MONTH_OPTIONS = [6, 12, 18, 24];
/**
 * Limits the combined chart only; the heatmap and the single-curve cards still get every curve.
 */
const OVERLAID = 8;
const PREFIX = { keyPrefix: 'analytics.cohort' } as const;

export function CohortAnalyticsPage() {
  const { t } = useTranslation(undefined, PREFIX);
  // Passed to CompanyJob as its range, so a new choice asks for a result over that many months.
  // The initial 12 has to be one of MONTH_OPTIONS for the select to show it.
  const [months, setMonths] = useState(12);
  return (
    <ReportPage
      title={t('title')}
      subtitle={t('subtitle')}
      actions={
        <RangeSelect unit="months" options={MONTH_OPTIONS} value={months} onChange={setMonths} />
      }
    >
      <CompanyJob jobType="cohort" range={months} schema={cohortResultSchema}>
        {(result) => <Cohorts {...result} />}
      </CompanyJob>
    </ReportPage>
  );
}

/**
 * Runs only once CompanyJob hands over a result, so it needs no loading or error branch. An empty
 * cohorts list ends in the notice, which also keeps the totals below from being built on no rows.
 */
function Cohorts({ cohorts, retention }: CohortResult) {
  const { t } = useTranslation(undefined, PREFIX);
  if (cohorts.length === 0)
    return (
      <NoticeState
        icon="chart-bar"
        title={t('emptyTitle')}
        description={t('emptyDesc')}
        className="py-12"
      />
    );
  // Derived once and shared by the heatmap, the overlay and the cards, so all three show the same
  // series in the same order.
  const curves = curvesOf(retention);
  const total = sum(cohorts.map((cohort) => cohort.totalClients));
  const active = sum(cohorts.map((cohort) => cohort.activeClients));
  // Small cohorts stay in the table with a note under the month instead of being dropped, so the
  // rows still add up to the totals in the tiles.
  const columns: ReportColumn<CohortBucket>[] = [
    {
      header: t('month'),
      cell: (row) => (
        <>
          {monthName(row.cohortMonth)}
          {isSmallCohort(row.totalClients) && (
            <div className="text-2xs text-foreground-subtle">{t('tooFewClients')}</div>
          )}
        </>
      ),
    },
    { header: t('started'), cell: (row) => row.totalClients },
    { header: t('active'), cell: (row) => row.activeClients },
    { header: t('churned'), cell: (row) => row.churnedClients },
    {
      header: t('retention'),
      // The rate arrives as a fraction and is scaled here: 0.825 is shown as 82.5%.
      cell: (row) => (
        <span className={cn('font-semibold', retentionInk(row))}>
          {formatNumber(row.retentionRate * 100, 1)}%
        </span>
      ),
    },
    { header: t('avgContract'), cell: (row) => formatNumber(row.avgContractMonths, 1) },
  ];

  // Overall retention pools the clients instead of averaging the cohort rates. With 10 of 10 and 0
  // of 30 still active it is 10 of 40, or 25%, where the mean of the rates would be 50%. The
  // heatmap takes an object keyed by month, so months must be unique: of two curves for one month
  // only the later would survive.
  return (
    <>
      <TileRow>
        <KpiTile label={t('cohorts')} value={cohorts.length} />
        <KpiTile label={t('started')} value={total} />
        <KpiTile label={t('active')} value={active} />
        <KpiTile label={t('retention')} value={formatPercent(shareOf(active, total))} />
      </TileRow>
      <CardRow>
        <Card title={t('heatmapTitle')}>
          <RetentionHeatmap
            cohorts={Object.fromEntries(curves.map(({ month, series }) => [month, series]))}
            minimumClients={MIN_COHORT_CLIENTS}
            smallCohortLabel={t('tooFewClients')}
          />
        </Card>
      </CardRow>
      <CardRow>
        <ReportTable columns={columns} rows={cohorts} rowKey={(row) => row.cohortMonth} />
      </CardRow>
      <CardRow>
        <CohortRetentionOverlay curves={curves.slice(0, OVERLAID)} />
      </CardRow>
      <CardRow columns="thirds">
        {curves.map((curve) => (
          <RetentionCurve key={curve.month} curve={curve} />
        ))}
      </CardRow>
    </>
  );
}

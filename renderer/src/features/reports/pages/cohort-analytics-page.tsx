import {
  type CohortBucket,
  type CohortResult,
  cohortResultSchema,
} from '@shared/analytics/company-jobs';
import { sum } from '@shared/core/numbers';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { MiniLineChart, RetentionHeatmap } from '@/components/charts';
import { Card } from '@/components/ui/card';
import { EmptyState } from '@/components/ui/empty-state';
import { KpiTile } from '@/components/ui/kpi-tile';
import { CardRow, ReportPage, TileRow } from '@/features/dashboards/components/report-layout';
import { type ReportColumn, ReportTable } from '@/features/dashboards/components/report-table';
import { PERCENT_SCALE, shareOf } from '@/features/dashboards/lib/figures';
import { seriesColor, useChartColors } from '@/lib/chart-colors';
import { cn } from '@/lib/cn';
import { calendarDatePart, formatMonthYear, formatNumber, formatPercent } from '@/lib/format';
import { CompanyJob } from '../components/company-job';
import { RangeSelect } from '../components/range-select';
import { isSmallCohort, MIN_COHORT_CLIENTS, retentionInk } from '../lib/grading';

const MONTH_OPTIONS = [6, 12, 18, 24];
const TARGET = 70;
const OVERLAID = 8;
const MUTED = 'var(--color-foreground-muted)';
const PREFIX = { keyPrefix: 'analytics.cohort' } as const;

type Curve = ReturnType<typeof curvesOf>[number];

/** The server names a cohort by its month, "2026-05". */
const monthName = (month: string) => formatMonthYear(calendarDatePart(`${month}-01`), month);

const curvesOf = (retention: CohortResult['retention']) =>
  Object.entries(retention).map(([month, series]) => {
    const size = series[0]?.clientsTotal ?? 0;
    const points = series.map((point) => ({
      label: `M${point.monthsSinceStart}`,
      value: point.retentionRate * 100,
    }));
    return {
      month: monthName(month),
      series,
      size,
      points,
      isSmall: isSmallCohort(size),
      last: series.at(-1),
    };
  });

export function CohortAnalyticsPage() {
  const { t } = useTranslation(undefined, PREFIX);
  const [months, setMonths] = useState(12);
  return (
    <ReportPage
      title={t('title')}
      subtitle={t('subtitle')}
      actions={
        <RangeSelect unit="months" options={MONTH_OPTIONS} value={months} onChange={setMonths} />
      }
    >
      <CompanyJob jobType="cohort" config={{ months }} schema={cohortResultSchema}>
        {(result) => <Cohorts {...result} />}
      </CompanyJob>
    </ReportPage>
  );
}

function Cohorts({ cohorts, retention }: CohortResult) {
  const { t } = useTranslation(undefined, PREFIX);
  if (cohorts.length === 0)
    return (
      <EmptyState
        icon="chart-bar"
        title={t('emptyTitle')}
        description={t('emptyDesc')}
        className="py-12"
      />
    );
  const curves = curvesOf(retention);
  const total = sum(cohorts.map((cohort) => cohort.totalClients));
  const active = sum(cohorts.map((cohort) => cohort.activeClients));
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
      cell: (row) => (
        <span className={cn('font-semibold', retentionInk(row))}>
          {formatNumber(row.retentionRate * 100, 1)}%
        </span>
      ),
    },
    { header: t('avgContract'), cell: (row) => formatNumber(row.avgContractMonths, 1) },
  ];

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

function CohortRetentionOverlay({ curves }: { curves: readonly Curve[] }) {
  const { t } = useTranslation(undefined, PREFIX);
  const colors = useChartColors();
  const series = curves.map(({ month, points, isSmall }, index) => ({
    points,
    label: isSmall ? `${month} / ${t('tooFewClients')}` : month,
    color: isSmall ? MUTED : seriesColor(colors, index),
  }));
  return (
    <Card title={t('overlayTitle')}>
      <MiniLineChart
        series={series}
        height={160}
        scale={PERCENT_SCALE}
        fill={false}
        formatValue={formatPercent}
        showXLabels
        showYLabels
        {...(curves.some(({ isSmall }) => !isSmall) && {
          referenceLine: TARGET,
          referenceLabel: t('targetLabel', { target: TARGET }),
        })}
      />
      <ul className="mt-2 flex flex-wrap gap-x-4 gap-y-1 text-2xs text-foreground-muted">
        {series.map(({ label, color }) => (
          <li key={label} className="flex items-center gap-1.5">
            <span className="h-0.5 w-3" style={{ background: color }} />
            {label}
          </li>
        ))}
      </ul>
    </Card>
  );
}

function RetentionCurve({ curve: { month, size, points, isSmall, last } }: { curve: Curve }) {
  const { t } = useTranslation(undefined, PREFIX);
  return (
    <Card title={t('curveCohort', { month })} note={isSmall ? t('tooFewClients') : undefined}>
      <MiniLineChart
        points={points}
        height={80}
        scale={PERCENT_SCALE}
        color={isSmall ? MUTED : 'var(--color-success-ink)'}
        formatValue={formatPercent}
        fill
        showXLabels
        showYLabels
        {...(!isSmall && { referenceLine: TARGET, referenceLabel: formatPercent(TARGET) })}
      />
      <p className="flex justify-between text-2xs text-foreground-muted">
        <span>{t('curveStart', { n: size })}</span>
        {last && (
          <span>
            {t('curveCurrent', {
              n: last.clientsRemaining,
              pct: Math.round(last.retentionRate * 100),
            })}
          </span>
        )}
      </p>
    </Card>
  );
}

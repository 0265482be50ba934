/*
 * Shows a company's client funnel over a chosen number of days. The page holds the range and hands
 * it to CompanyJob, which obtains the report for that range and passes the result on to Funnel.
 * Funnel either shows an empty notice or spreads the result over two charts, a drop-off card and a
 * trainer table. FUNNEL_STAGES sets the order of the stages in the funnel chart and in the table
 * columns, so both read the same way. Conversion figures arrive as fractions and become
 * percentages only when drawn.
 */
import {
  type DropOffAnalysis,
  FUNNEL_STAGES,
  type FunnelResult,
  type FunnelStages,
  funnelResultSchema,
  type TrainerFunnel,
} from '@shared/analytics/company-jobs';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { BarChart, FunnelChart } from '@/components/charts';
import { RangeSelect } from '@/components/report/range-select';
import { CardRow, CutText, ReportPage } from '@/components/report/report-layout';
import { type ReportColumn, ReportTable } from '@/components/report/report-table';
import { Card } from '@/components/ui/card';
import { NoticeState } from '@/components/ui/notice-state';
import { dropInk, funnelColumns } from '@/features/analytics/lib/grading';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { seriesColor, useChartColors } from '@/lib/chart-colors';
import { cn } from '@/lib/cn';
import { enumLabel } from '@/lib/enum-label';
import { rankBy, ratePercent } from '@/lib/figures';
import { asFigure, formatNumber } from '@/lib/format/numbers';
import { CompanyJob } from '../components/company-job';

const RANGE_OPTIONS = [30, 60, 90, 180, 365];
const PREFIX = { keyPrefix: 'analytics.funnel' } as const;

export function FunnelAnalyticsPage() {
  const { t } = useTranslation(undefined, PREFIX);
  const [days, setDays] = useState(180);
  return (
    <ReportPage
      title={t('title')}
      subtitle={t('subtitle')}
      actions={<RangeSelect options={RANGE_OPTIONS} value={days} onChange={setDays} />}
    >
      <CompanyJob jobType="funnel" range={days} schema={funnelResultSchema}>
        {(result) => <Funnel {...result} />}
      </CompanyJob>
    </ReportPage>
  );
}

/**
 * Every hook stands above the early return, because React needs the same hooks in the same order
 * on each render, whether or not the result is empty.
 */
function Funnel({ stages, dropOff, byTrainer }: FunnelResult) {
  const { t } = useTranslation(undefined, PREFIX);
  const colors = useChartColors();
  const nameOf = usePersonNameResolver();
  // Missing stages and stages that are all zero count alike as empty. One stage above zero is
  // enough to draw the report.
  if (!stages || FUNNEL_STAGES.every(({ field }) => stages[field] === 0))
    return (
      <NoticeState
        icon="filter"
        title={t('emptyTitle')}
        description={t('emptyDesc')}
        className="py-12"
      />
    );

  // A name of nothing but spaces trims to an empty string, which ?? would keep; || lets it fall
  // through to the name resolved from the id.
  const trainerName = (row: TrainerFunnel) => row.trainerName?.trim() || nameOf(row.trainerId);
  // The bar chart and the table both use this ranked list, so a trainer has the same place in
  // each.
  const trainers = rankBy(byTrainer, (row) => row.overallConversion);
  const columns: ReportColumn<TrainerFunnel>[] = [
    {
      header: t('trainer'),
      cell: (row) => <CutText text={trainerName(row)} className="max-w-40" />,
    },
    ...FUNNEL_STAGES.map(({ key, field }) => ({
      header: t(`stages.${key}`),
      cell: (row: TrainerFunnel) => row[field],
    })),
    {
      header: t('conversion'),
      // ratePercent gets the raw fraction here, while the bar chart multiplies by 100 itself and
      // rounds: 0.256 becomes a bar of 26.
      cell: (row) => ratePercent(row.overallConversion),
      className: 'font-semibold',
    },
  ];

  return (
    <>
      <CardRow columns="halves">
        <Card title={t('funnelTitle')}>
          <FunnelChart
            stages={FUNNEL_STAGES.map(({ key, field }, index) => ({
              label: t(`stages.${key}`),
              value: stages[field],
              color: seriesColor(colors, index),
            }))}
          />
        </Card>
        <FunnelVisualization stages={stages} />
      </CardRow>
      <CardRow columns="halves">
        {dropOff && <DropOffCard {...dropOff} />}
        {trainers.length > 0 && (
          <Card title={t('byTrainer')}>
            <BarChart
              unit="%"
              color="var(--color-info-ink)"
              items={trainers.map((row) => ({
                label: trainerName(row),
                value: Math.round(row.overallConversion * 100),
              }))}
            />
          </Card>
        )}
      </CardRow>
      {trainers.length > 0 && (
        <CardRow>
          <ReportTable columns={columns} rows={trainers} rowKey={(row) => row.trainerId} />
        </CardRow>
      )}
    </>
  );
}

/**
 * Each column spans three rows of the shared grid through a subgrid, so counts with bars, labels
 * and steps line up even when one label wraps. The grid has five fixed columns, so a change in the
 * number of stages needs a change of the class too.
 */
function FunnelVisualization({ stages }: { stages: FunnelStages }) {
  const { t } = useTranslation(undefined, PREFIX);
  const colors = useChartColors();
  return (
    <Card title={t('stageComparison')}>
      <div className="figures grid grid-cols-5 gap-2 text-center">
        {funnelColumns(stages).map(({ key, count, height, step }, index) => (
          <div key={key} className="row-span-3 grid grid-rows-subgrid gap-1">
            <div className="self-end font-semibold">
              {asFigure(count)}
              <div
                className="mx-auto max-w-12 rounded-t-inner"
                style={{ height, background: seriesColor(colors, index) }}
              />
            </div>
            <span className="text-2xs text-foreground-muted">{t(`stages.${key}`)}</span>
            <span className="text-2xs">{step}</span>
          </div>
        ))}
      </div>
      <p className="mt-3 text-foreground-muted">
        {t('overallConversion')}{' '}
        <span className="figures font-semibold text-foreground">
          {formatNumber(stages.overallConversion * 100, 1)}%
        </span>
      </p>
    </Card>
  );
}

function DropOffCard({ biggestDropStage: stage, dropRate, recommendation }: DropOffAnalysis) {
  const { t } = useTranslation();
  // The advice is looked up by stage in the reader's language; the recommendation that came with
  // the result is only the fallback for a stage without a translation.
  const sentence = t(`analytics.funnel.recommendations.${stage}`, {
    defaultValue: recommendation ?? '',
  });
  return (
    <Card title={t('analytics.funnel.largestFalloff')}>
      <div className="flex items-start gap-6">
        <div>
          <p className={cn('figures font-semibold text-lg', dropInk(dropRate))}>
            {ratePercent(dropRate)}
          </p>
          <p>{enumLabel(t, 'funnelStage', stage)}</p>
        </div>
        <p title={sentence} className="max-w-60 text-foreground-muted">
          {sentence}
        </p>
      </div>
    </Card>
  );
}

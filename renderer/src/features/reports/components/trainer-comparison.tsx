/*
 * Compares trainers through average tiles, a bar chart of sessions, a radar of one trainer and a
 * table. All trainers are ranked by sessions first, and chart and table share that order. Opening
 * a table row stores its trainer id, which picks the trainer for the radar and marks the current
 * row. The averages skip missing figures, and the radar measures the chosen trainer against the
 * best of the list on each axis.
 */
import type { StaffBenchmarks, TrainerKPI } from '@shared/analytics/staff-reports';
import { mean } from '@shared/core/numbers';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { BarChart, RadarChart } from '@/components/charts';
import { CardRow, CutText, TileRow } from '@/components/report/report-layout';
import { type ReportColumn, ReportTable } from '@/components/report/report-table';
import { Card } from '@/components/ui/card';
import { EmptyState } from '@/components/ui/empty-state';
import { KpiTile } from '@/components/ui/kpi-tile';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { cn } from '@/lib/cn';
import { rankBy, ratePercent, shareOf } from '@/lib/figures';
import { formatFixed } from '@/lib/format/numbers';

const PREFIX = { keyPrefix: 'analytics.staffPerformance' } as const;

/**
 * Each pair holds the last part of a `trainerTable` translation key and the field it reads. `as
 * const` keeps the field names as literal types, which `known` uses to limit its argument.
 */
const RADAR_AXES = [
  ['active', 'activeClients'],
  ['sessions', 'sessionsDelivered'],
  ['rating', 'avgSessionRating'],
  ['messages', 'messagesSent'],
  ['notes', 'notesWritten'],
  ['retention', 'clientRetentionRate'],
] as const;

export function TrainerComparison({
  trainers: all,
  benchmarks,
}: {
  trainers: readonly TrainerKPI[];
  benchmarks: StaffBenchmarks;
}) {
  const { t } = useTranslation(undefined, PREFIX);
  const nameOf = useColleagueNameResolver();
  const [chosenId, setChosenId] = useState<string>();
  const trainers = rankBy(all, (trainer) => trainer.sessionsDelivered);
  // Until a row is opened, or when the chosen trainer is no longer in the list, the first in the
  // ranking is shown. This is undefined only for an empty list.
  const chosen = trainers.find(({ trainerId }) => trainerId === chosenId) ?? trainers[0];
  if (!chosen)
    return (
      <EmptyState
        icon="user-group-2"
        title={t('noTrainerData')}
        description={t('noDataHint')}
        className="py-12"
      />
    );

  // Drops null and undefined but keeps zeros: ratings of 4, null and 5 give [4, 5], so their mean
  // is 4.5 and not 3.
  const known = (field: (typeof RADAR_AXES)[number][1] | 'avgResponseHours') =>
    trainers.flatMap((trainer) => trainer[field] ?? []);
  // A rate equal to the average counts as a success. Without an average the bar is 0.
  const retentionInk = (rate: number) =>
    rate >= (benchmarks.avgRetention ?? 0) ? 'text-success-ink' : 'text-danger-ink';
  const columns: ReportColumn<TrainerKPI>[] = [
    {
      header: t('trainerTable.trainer'),
      cell: (row) => <CutText text={nameOf(row.trainerId)} className="max-w-30" />,
    },
    { header: t('trainerTable.active'), cell: (row) => row.activeClients },
    { header: t('trainerTable.sessions'), cell: (row) => row.sessionsDelivered },
    { header: t('trainerTable.rating'), cell: (row) => formatFixed(row.avgSessionRating, 1) },
    { header: t('trainerTable.messages'), cell: (row) => row.messagesSent },
    { header: t('trainerTable.notes'), cell: (row) => row.notesWritten },
    { header: t('trainerTable.response'), cell: (row) => formatFixed(row.avgResponseHours, 1) },
    {
      header: t('trainerTable.retention'),
      // A missing rate gets no colour, as it is neither above nor below the average.
      cell: ({ clientRetentionRate: rate }) => (
        <span className={cn(typeof rate === 'number' && retentionInk(rate))}>
          {ratePercent(rate)}
        </span>
      ),
    },
  ];

  // The retention tile takes its average from the benchmarks, the other three are computed from
  // the listed trainers. On the radar, 30 sessions against a best of 60 become `shareOf(30, 60)`;
  // the 0 in `Math.max` keeps an axis nobody has a figure for from yielding -Infinity.
  return (
    <>
      <TileRow>
        <KpiTile label={t('benchmarks.retention')} value={ratePercent(benchmarks.avgRetention)} />
        <KpiTile
          label={t('benchmarks.sessions')}
          value={formatFixed(mean(known('sessionsDelivered')), 0)}
        />
        <KpiTile
          label={t('benchmarks.rating')}
          value={formatFixed(mean(known('avgSessionRating')), 1)}
        />
        <KpiTile
          label={t('benchmarks.response')}
          value={formatFixed(mean(known('avgResponseHours')), 1)}
        />
      </TileRow>
      <CardRow columns="halves">
        <Card icon="chart-bar" title={t('sessionsTitle')}>
          <BarChart
            color="var(--color-info-ink)"
            items={trainers.map((row) => ({
              label: nameOf(row.trainerId),
              value: row.sessionsDelivered,
            }))}
          />
        </Card>
        <Card icon="user" title={nameOf(chosen.trainerId)} note={t('radarNote')}>
          <RadarChart
            axes={RADAR_AXES.map(([name, field]) => ({
              label: t(`trainerTable.${name}`),
              value: shareOf(chosen[field] ?? 0, Math.max(0, ...known(field))),
            }))}
          />
        </Card>
      </CardRow>
      <CardRow>
        <ReportTable
          columns={columns}
          rows={trainers}
          rowKey={(row) => row.trainerId}
          onOpen={(row) => setChosenId(row.trainerId)}
          current={chosen.trainerId}
        />
      </CardRow>
    </>
  );
}

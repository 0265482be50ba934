/*
 * Reports the training volume of a chosen scope over a range of days, as tiles, a weekly line, a
 * table by client and the shares of the muscle groups. The page component owns scope and range,
 * derives the start day and begins both reads. `Report` is rendered with the loaded volume
 * figures, but receives the muscle read unopened, so that card deals with its own loading and
 * failure. Weights stay in kilograms until they are formatted or plotted.
 */
import type { PortfolioRollups } from '@shared/analytics/portfolio-rollup';
import { addDays, isoMonday } from '@shared/days/civil-day';
import { muscleGroupLabel, UNKNOWN_MUSCLE_GROUP } from '@shared/training/muscle-taxonomy';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { BarChart, MiniLineChart } from '@/components/charts';
import { ReadView } from '@/components/read-view';
import { RangeSelect } from '@/components/report/range-select';
import { CardRow, ReportPage, TileRow } from '@/components/report/report-layout';
import { ReportTable } from '@/components/report/report-table';
import { EmptyState } from '@/components/ui';
import { Card } from '@/components/ui/card';
import { KpiTile } from '@/components/ui/kpi-tile';
import { useLocalToday } from '@/hooks/use-client-day';
import { usePersonNameResolver } from '@/hooks/use-person-name-resolver';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { useDayOfAnalytics } from '@/hooks/use-unknown-days';
import {
  formatDate,
  formatDayMonth,
  formatMetricValue,
  formatNumber,
  kgToDisplayWeight,
  NO_VALUE,
  weightUnitLabel,
} from '@/lib/format';
import { AnalyticsScopePicker } from '../components/analytics-scope-picker';
import { Muted } from '../components/parts';
import { useMuscleBalanceRollup, useTrainingVolumeRollup } from '../hooks/use-portfolio-analytics';
import { PORTFOLIO } from '../lib/analytics-scope';
import { finishedWeeks } from '../lib/portfolio-rollups';

const RANGES = [30, 90, 180];
const TEXTS = { keyPrefix: 'analytics.trainingVolume' } as const;

type MuscleBalanceRead = ReturnType<typeof useMuscleBalanceRollup>;

/**
 * Has its own `ReadView`, so the rest of the report does not wait for the muscle shares. The bars
 * are sorted from the largest share down, on the new array that `map` returns, which leaves the
 * order of the loaded buckets untouched. The chart's item limit is set to the number of buckets.
 */
function MuscleBalance({ read }: { read: MuscleBalanceRead }) {
  const { t, i18n } = useTranslation(undefined, TEXTS);
  // The group for unknown muscles is a marker rather than a muscle, so it takes its label from
  // this page's texts and not from the taxonomy.
  const nameOf = (group: string) =>
    group === UNKNOWN_MUSCLE_GROUP ? t('otherMuscles') : muscleGroupLabel(group, i18n.language);
  return (
    <ReadView read={read}>
      {({ isEmpty, buckets }) =>
        isEmpty ? (
          <Muted>{t('noMuscles')}</Muted>
        ) : (
          <BarChart
            direction="horizontal"
            unit="%"
            maxItems={buckets.length}
            items={buckets
              .map(({ muscleGroup, sharePct }) => ({ label: nameOf(muscleGroup), value: sharePct }))
              .sort((a, b) => b.value - a.value)}
          />
        )
      }
    </ReadView>
  );
}

/**
 * All hooks run before the early return for missing totals, as React needs the same hooks on each
 * render.
 */
function Report({
  rollup,
  muscleBalance,
}: {
  rollup: PortfolioRollups['training-volume'];
  muscleBalance: MuscleBalanceRead;
}) {
  const { t } = useTranslation(undefined, TEXTS);
  const nameOf = usePersonNameResolver();
  const unitSystem = useUnitSystem();
  const lastKnownDay = useDayOfAnalytics();
  // Shared by the tiles and the table, so both show weights in the reader's units.
  const weight = (kg: number) => formatMetricValue(kg, 'kg', 0, NO_VALUE, unitSystem);
  const { hasSummaryData, summary, trend, clients } = rollup;
  // The summary counts everybody with a week on record, without any training too.
  const lifting = clients.filter(({ volume }) => volume > 0).length;
  // Has to come before the tiles, since the summary may be an empty object when there are no
  // totals. It also keeps absent data from being shown as zero training.
  if (!hasSummaryData) {
    return (
      <EmptyState
        icon="dumbbell"
        title={t('empty')}
        description={t('emptyHint')}
        className="py-12"
      />
    );
  }
  return (
    <>
      <TileRow>
        <KpiTile icon="dumbbell" label={t('volume')} value={weight(summary.totalVolume)} />
        <KpiTile
          icon="calendar"
          label={t('sessions')}
          value={formatNumber(summary.totalSessions)}
        />
        <KpiTile icon="users" label={t('activeClients')} value={lifting} />
        <KpiTile
          icon="user"
          label={t('perClient')}
          value={weight(lifting && summary.totalVolume / lifting)}
        />
      </TileRow>
      <CardRow>
        <Card
          title={t('weekly', { unit: weightUnitLabel(unitSystem) })}
          note={t('finishedWeeks')}
          icon="chart-line"
        >
          <MiniLineChart
            label={t('weekly', { unit: weightUnitLabel(unitSystem) })}
            height={180}
            fill
            showXLabels
            showYLabels
            formatValue={(value) => formatNumber(value)}
            points={finishedWeeks(trend, lastKnownDay).map(({ monday, volume }) => ({
              label: formatDayMonth(monday),
              value: kgToDisplayWeight(volume, unitSystem),
            }))}
          />
        </Card>
      </CardRow>
      <CardRow columns="halves">
        <Card title={t('byClient')} note={t('onlySharing')} icon="users">
          <ReportTable
            // Many have moved none: without a second order they would trade places at a refresh.
            rows={clients.toSorted(
              (a, b) =>
                b.volume - a.volume ||
                b.sessions - a.sessions ||
                a.clientId.localeCompare(b.clientId),
            )}
            rowKey={({ clientId }) => clientId}
            columns={[
              { header: t('client'), cell: ({ clientId }) => nameOf(clientId) },
              { header: t('sessions'), cell: ({ sessions }) => sessions },
              { header: t('volume'), cell: ({ volume }) => weight(volume) },
            ]}
          />
        </Card>
        <Card title={t('muscleBalance')} icon="chart-bar">
          <MuscleBalance read={muscleBalance} />
        </Card>
      </CardRow>
    </>
  );
}

export function TrainingVolumePage() {
  const { t } = useTranslation(undefined, TEXTS);
  const [scope, setScope] = useState(PORTFOLIO);
  // The range counts today, so 30 days reach back 29. From Wednesday 27 January 2027 that is
  // Tuesday 29 December, and the start moves on to Monday the 28th. A range can therefore cover up
  // to six days more than its name says.
  const [rangeDays, setRangeDays] = useState(90);
  // The figures are sums of whole weeks, and the first one must not be missing a part.
  const since = isoMonday(addDays(useLocalToday(), 1 - rangeDays));
  // Both reads take the same options, so the muscle shares and the volume figures cover the same
  // clients and weeks.
  const options = { ...scope, since };
  const volume = useTrainingVolumeRollup(options);
  // Called here and not inside `Report`, so it does not have to wait until the volume figures have
  // arrived.
  const muscleBalance = useMuscleBalanceRollup(options);
  return (
    <ReportPage
      title={t('title')}
      subtitle={t('subtitle', { day: formatDate(since) })}
      actions={
        <>
          <AnalyticsScopePicker scope={scope} onChange={setScope} />
          <RangeSelect options={RANGES} value={rangeDays} onChange={setRangeDays} />
        </>
      }
    >
      <ReadView read={volume}>
        {(rollup) => <Report rollup={rollup} muscleBalance={muscleBalance} />}
      </ReadView>
    </ReportPage>
  );
}

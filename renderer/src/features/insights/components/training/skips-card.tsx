/*
 * Shows how far planned sessions were carried out: a gauge for the whole period, bars for the miss
 * rate by weekday, and one table each by weekday and by plan day. Both tables come from SkipTable
 * and differ only in their rows and in how a row is named. The weekday bars and the weekday table
 * share one naming function, so their labels agree.
 */
import type { InsightsTrainingPayload, SkipBucket } from '@shared/insights/training';
import { PercentGauge } from '@/components/ui';
import { FigureTable } from '@/components/ui/figure-table';
import { useTranslate } from '../../hooks/use-translate';
import { n0, percent } from '../../lib/pack-format';
import { isoWeekdayLabel } from '../../lib/translate';
import { BarList, Caption, Card, Figures } from '../insights-chrome';

function SkipTable({
  rows,
  nameOf,
}: {
  rows: readonly SkipBucket[];
  /**
   * Passed in because the fallback for a bucket without a label depends on the grouping: a weekday
   * key is turned into a day name, while a plan day's key is shown as it is.
   */
  nameOf: (row: SkipBucket) => string;
}) {
  const t = useTranslate();
  return (
    <FigureTable
      rows={rows}
      rowKey={(row) => row.key}
      empty={t('skips.noPlan')}
      maxHeightClass="max-h-[14rem]"
      columns={({ text, figure }) => [
        text('bucket', t('col.bucket'), nameOf),
        figure('scheduled', t('skips.scheduled'), (row) => n0(row.scheduled)),
        figure('completed', t('skips.completed'), (row) => n0(row.completed)),
        figure('missed', t('skips.missed'), (row) => n0(row.missed)),
        figure('excused', t('skips.excused'), (row) => n0(row.excused_skips)),
        figure('rate', t('skips.missRate'), (row) => percent(row.miss_rate_pct)),
      ]}
    />
  );
}

/**
 * The gauge's percentage and the counts beneath it are separate payload fields; neither is derived
 * from the other here.
 */
export function SkipsCard({ skips }: Pick<InsightsTrainingPayload, 'skips'>) {
  const t = useTranslate();
  // An empty label counts as missing too, so the weekday is then named from its key in the
  // reader's language.
  const weekdayOf = ({ label, key }: SkipBucket) => label || isoWeekdayLabel(key, t);
  return (
    <Card title={t('skips.title')}>
      <Figures>
        <PercentGauge
          pct={skips.overall_adherence_pct}
          label={t('skips.overall')}
          detail={t('skips.detail', {
            completed: skips.total_completed,
            scheduled: skips.total_scheduled,
          })}
          emptyDetail={t('skips.noPlan')}
        />
        <BarList
          caption={t('skips.missRate')}
          bars={skips.by_weekday.map((row) => ({
            id: row.key,
            label: weekdayOf(row),
            value: row.miss_rate_pct,
          }))}
        />
      </Figures>
      <Caption>{t('skips.byWeekday')}</Caption>
      <SkipTable rows={skips.by_weekday} nameOf={weekdayOf} />
      <Caption>{t('skips.byPlanDay')}</Caption>
      <SkipTable rows={skips.by_plan_day} nameOf={({ label, key }) => label || key} />
    </Card>
  );
}

/*
 * Lays out the nutrition figures as three cards: target hits by weekday, gaps in logging, and body
 * weight. Each card receives the whole pack and takes its own part from it, so none depends on
 * another. Weekday cells feed a gauge's day count, the bars and the table alike, which keeps the
 * three in step. Averages, rates and gap lengths come from the payload; just the day total and the
 * width of the band are calculated here.
 */
import { sum } from '@shared/core/numbers';
import type { InsightsNutritionPayload } from '@shared/insights/nutrition';
import { PercentGauge } from '@/components/ui';
import { FigureTable } from '@/components/ui/figure-table';
import { formatDate, formatUpTo } from '@/lib/format';
import { useTranslate } from '../../hooks/use-translate';
import { n0, percent } from '../../lib/pack-format';
import { isoWeekdayLabel } from '../../lib/translate';
import { BarList, Card, CardGrid, Figures, Stat } from '../insights-chrome';
import { WeightCard } from './weight-card';

type Props = { pack: InsightsNutritionPayload };

export function InsightsNutritionDomain({ pack }: Props) {
  return (
    <CardGrid>
      <WeekdayCard pack={pack} />
      <GapsCard pack={pack} />
      <WeightCard pack={pack} />
    </CardGrid>
  );
}

/**
 * `band` is a fraction and the hint wants a percentage: 0.1 becomes “within ±10% of the target”.
 */
function WeekdayCard({ pack: { band, weekday } }: Props) {
  const t = useTranslate();
  const { cells } = weekday;
  // The two gauges rest on different counts. Protein has its own hit and basis days, while the
  // calorie detail adds up the basis days of the weekday cells: seven cells of 4 days read “from
  // 28 days”. A weekday without a rate passes null through to its bar instead of 0, so that it
  // doesn't look like a day on which each target was missed.
  return (
    <Card
      title={t('nutrition.weekdayTitle')}
      hint={t('nutrition.bandHint', { pct: formatUpTo(band * 100, 1) })}
    >
      <Figures>
        <PercentGauge
          pct={weekday.protein_hit_rate_pct}
          label={t('nutrition.proteinGauge')}
          detail={t('nutrition.gaugeDetail', {
            hit: weekday.protein_hit_days,
            count: weekday.protein_basis_days,
          })}
          emptyDetail={t('nutrition.noTarget')}
        />
        <PercentGauge
          pct={weekday.calories_hit_rate_pct}
          label={t('nutrition.caloriesGauge')}
          detail={t('nutrition.gaugeDetailDays', {
            count: sum(cells.map((cell) => cell.basis_days)),
          })}
          emptyDetail={t('nutrition.noTarget')}
        />
        <BarList
          caption={t('nutrition.hitRate')}
          bars={cells.map((cell) => ({
            id: cell.weekday,
            label: isoWeekdayLabel(cell.weekday, t),
            value: cell.hit_rate_pct,
          }))}
        />
      </Figures>
      <FigureTable
        rows={cells}
        rowKey={(cell) => String(cell.weekday)}
        empty={t('nutrition.noTarget')}
        columns={({ text, figure }) => [
          text('weekday', t('col.bucket'), (cell) => isoWeekdayLabel(cell.weekday, t)),
          figure('basis', t('nutrition.basisDays'), (cell) => n0(cell.basis_days)),
          figure('hits', t('nutrition.hitDays'), (cell) => n0(cell.hit_days)),
          figure('rate', t('nutrition.hitRate'), (cell) => percent(cell.hit_rate_pct)),
          figure(
            'logged',
            t('nutrition.logged'),
            (cell) => `${cell.logged_days} / ${cell.total_days}`,
          ),
          figure('intake', t('nutrition.avgVsTarget'), (cell) => percent(cell.avg_vs_target_pct)),
        ]}
      />
    </Card>
  );
}

/**
 * Shows the open and the longest gap above the list of gaps. The row key joins start and end, so
 * two gaps must differ in at least one of them.
 */
function GapsCard({ pack: { weekday } }: Props) {
  const t = useTranslate();
  return (
    <Card title={t('nutrition.gapsTitle')} hint={t('nutrition.gapsHint')}>
      <Figures>
        <Stat
          label={t('nutrition.currentGap')}
          value={t('days', { count: weekday.current_gap_days })}
        />
        <Stat
          label={t('nutrition.longestGap')}
          value={t('days', { count: weekday.longest_gap_days })}
        />
      </Figures>
      <FigureTable
        rows={weekday.logging_gaps}
        rowKey={(gap) => `${gap.start}:${gap.end}`}
        empty={t('nutrition.noGaps')}
        maxHeightClass="max-h-[12rem]"
        columns={({ date, figure }) => [
          date('start', t('nutrition.gapStart'), (gap) => formatDate(gap.start)),
          date('end', t('nutrition.gapEnd'), (gap) => formatDate(gap.end)),
          figure('days', t('nutrition.gapDays'), (gap) => n0(gap.days)),
        ]}
      />
    </Card>
  );
}

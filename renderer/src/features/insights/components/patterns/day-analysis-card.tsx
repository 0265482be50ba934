/*
 * Draws the weekday profile of a period: the best and worst weekday as figures, the training miss
 * rate as bars, and a table of the details. Bars and table are fed from the same `days`, so they
 * list the same weekdays in the same order. A local helper names the weekdays in all three places.
 */
import type { InsightsCrossDomainPayload } from '@shared/insights/cross-domain';
import { EM_DASH } from '@/components/ui';
import { FigureTable } from '@/components/ui/figure-table';
import { useTranslate } from '../../hooks/use-translate';
import { mins, n1, orDash, percent } from '../../lib/pack-format';
import { codeName, isoWeekdayLabel } from '../../lib/translate';
import { BarList, Card, Figures, Stat } from '../insights-chrome';

export function DayAnalysisCard({
  analysis,
}: {
  analysis: InsightsCrossDomainPayload['day_analysis'];
}) {
  const t = useTranslate();
  // ISO weekdays run from 1 to 7, so the truthiness test loses no real day, and null becomes a
  // dash.
  const nameOf = (weekday: number | string | null) =>
    weekday ? isoWeekdayLabel(weekday, t) : EM_DASH;
  const { days } = analysis;
  // The RPE gap and sleep cells need at least one sample: with none, `samples > 0 && …` yields
  // false instead of an average that rests on nothing. Sessions and doses read as done against
  // scheduled, such as "3 / 4". The nutrition cell puts the number of days behind its percentage.
  return (
    <Card wide title={t('cross.dayTitle')}>
      <Figures>
        <Stat
          label={t('cross.bestDay')}
          value={nameOf(analysis.best_weekday)}
          basis={analysis.basis && codeName(t, 'cross.basis', analysis.basis)}
        />
        <Stat label={t('cross.worstDay')} value={nameOf(analysis.worst_weekday)} />
      </Figures>
      <BarList
        caption={t('skips.missRate')}
        bars={days.map(({ weekday, training_miss_pct: value }) => ({
          id: weekday,
          label: nameOf(weekday),
          value,
        }))}
      />
      <FigureTable
        rows={days}
        rowKey={(day) => String(day.weekday)}
        empty={t('cross.noDays')}
        maxHeightClass="max-h-[18rem]"
        columns={({ text, figure }) => [
          text('weekday', t('col.bucket'), (day) => nameOf(day.weekday)),
          figure(
            'sessions',
            t('cross.sessions'),
            (day) => `${day.sessions_completed} / ${day.sessions_scheduled}`,
          ),
          figure('missed', t('skips.missRate'), (day) => percent(day.training_miss_pct)),
          figure('gap', t('cross.rpeGap'), (day) => day.rpe_gap_samples > 0 && n1(day.avg_rpe_gap)),
          figure('nutrition', t('cross.nutritionHit'), (day) =>
            orDash(day.nutrition_hit_pct, (pct) => `${percent(pct)} / ${day.nutrition_basis_days}`),
          ),
          figure('doses', t('cross.doses'), (day) => `${day.doses_taken} / ${day.doses_scheduled}`),
          figure(
            'sleep',
            t('cross.sleep'),
            (day) => day.sleep_samples > 0 && mins(day.avg_sleep_min),
          ),
        ]}
      />
    </Card>
  );
}

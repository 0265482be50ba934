/*
 * Draws the consistency tab from one payload: the tile with its comparison figures, the axes
 * behind the score, and the weeks as a chart with a table. Scores, ratios and weights arrive
 * finished, and only differences and the sum of weights are worked out here. Null means there is
 * nothing to compare or count, and it is kept apart from zero throughout.
 */
import type { InsightsRiverezuPayload, RiverezuAxisRow } from '@shared/analytics/riverezu';
import { sum } from '@shared/core/numbers';
import { DayBarChart } from '@/components/charts';
import { EM_DASH } from '@/components/ui';
import { FigureTable } from '@/components/ui/figure-table';
import { formatDayMonth } from '@/lib/format';
import { useTranslate } from '../../hooks/use-translate';
import { n0, orDash, percent } from '../../lib/pack-format';
import { buildRiverezuWeekSeries } from '../../lib/pillar-series';
import { signedPoints } from '../../lib/translate';
import { Caption, Card, CardGrid, Figures, Stat } from '../insights-chrome';
import { PillarChart } from './pillar-chart';
import { RiverezuTile } from './riverezu-tile';
import { ShareRow } from './share-row';

export function InsightsRiverezuDomain({ pack }: { pack: InsightsRiverezuPayload }) {
  const t = useTranslate();
  const { score, previousScore, axes } = pack;
  // Without a series the whole week card goes, table included. The table lists the weeks in
  // reverse order through toReversed, which returns a new array; an in-place reverse would change
  // the pack that the chart also draws from.
  const series = buildRiverezuWeekSeries(pack);
  const title = t('riverezu.weeksTitle');
  // A missing previous score gets its own text, which also makes the subtraction below possible. A
  // score of 76 after 70 gives a change of 6 points.
  const change =
    previousScore === null
      ? t('riverezu.noPrevious')
      : orDash(score, (now) => signedPoints(now - previousScore, t));
  return (
    <CardGrid narrow>
      <Card title={t('tab.riverezu')} hint={t('days', { count: pack.windowDays })}>
        <RiverezuTile pack={pack} />
        <Figures>
          <Stat label={t('riverezu.previous')} value={n0(previousScore)} basis={change} />
          <Stat
            label={t('riverezu.weightUsed')}
            value={n0(pack.weightUsed)}
            basis={t('riverezu.weightOfAll', { value: n0(sum(axes.map(({ weight }) => weight))) })}
          />
        </Figures>
        {pack.isNewAccount && <Caption>{t('riverezu.grace', { count: pack.graceDays })}</Caption>}
      </Card>
      <Card title={t('riverezu.axesTitle')}>
        <ul className="flex flex-col gap-3">
          {axes.map((axis) => (
            <AxisRow key={axis.key} axis={axis} />
          ))}
        </ul>
        <Caption>{t('riverezu.denominatorNote')}</Caption>
      </Card>
      {series && (
        <Card title={title}>
          <PillarChart chart={DayBarChart} series={series} label={title} height={130} ticks={4} />
          <FigureTable
            rows={pack.weeks.toReversed()}
            rowKey={(week) => week.weekStart}
            empty={null}
            maxHeightClass="max-h-[16rem]"
            columns={({ date, figure }) => [
              date('week', t('col.week'), (week) => formatDayMonth(week.weekStart)),
              figure('days', t('riverezu.scoredDays'), (week) => n0(week.dayCount)),
              figure('score', t('riverezu.score'), (week) => n0(week.score)),
            ]}
          />
        </Card>
      )}
    </CardGrid>
  );
}

/** The counted pair is shown beside the share: six of seven and twelve of fourteen draw one bar. */
function AxisRow({
  axis: { key, done, total, ratio, previousRatio, weight },
}: {
  axis: RiverezuAxisRow;
}) {
  const t = useTranslate();
  // The axis key also completes the caption and noBasis keys, so a new axis needs a text in all
  // three groups.
  const name = t(`riverezu.axis.${key}`);
  // Either count missing turns the pair into a dash. The ratio is tested separately: with 6 of 8
  // and a ratio of 0.75 the row reads the pair and 75 percent, and against an earlier 0.5 the
  // delta is 25 points. These are percentage points, not a relative change. Without a ratio, the
  // reference line says why there is no basis.
  const pair = done === null || total === null ? EM_DASH : t('riverezu.pair', { done, total });
  return (
    <ShareRow
      name={name}
      value={ratio === null ? pair : `${pair} · ${percent(ratio * 100)}`}
      delta={
        ratio === null || previousRatio === null
          ? EM_DASH
          : signedPoints((ratio - previousRatio) * 100, t)
      }
      fraction={ratio}
      barLabel={t('riverezu.trackAria', { name })}
      reference={t(`riverezu.${ratio === null ? 'noBasis' : 'caption'}.${key}`)}
      note={t('riverezu.weight', { value: n0(weight) })}
    />
  );
}

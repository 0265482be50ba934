/*
 * Draws the engagement and retention series of a portfolio, either as two line charts or as
 * compact strips of bars. Both forms walk the same list of series, which ties a name for the
 * translations to a field of the metrics and a colour. The charts can stand in for data that is
 * still being computed, while the strips need it at hand. In both, the figure beside a series is
 * its last point, so the points must be in order of time.
 */
import type { TimeSeriesPoint } from '@shared/analytics/client-analytics';
import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { useTranslation } from 'react-i18next';
import { MiniLineChart } from '@/components/charts';
import { CardContent, CardNote, CardRow, CutText } from '@/components/report/report-layout';
import { Card } from '@/components/ui/card';
import { PERCENT_SCALE } from '@/lib/figures';
import { formatPercent, NO_VALUE } from '@/lib/format';
import { formatDayShortMonth, NOMINAL_TZ } from '@/lib/format/dates';
import { sparkHeights } from '../lib/portfolio';

type Trends = PortfolioMetrics['trends'];

/**
 * The literal types from `as const` let `trends[field]` and the translation keys be checked. A
 * series added here appears in both forms.
 */
const SERIES = [
  { name: 'engagement', field: 'engagementTrend', color: 'var(--color-accent-ink)' },
  { name: 'retention', field: 'retentionRate', color: 'var(--color-info-ink)' },
] as const;

/** Without trends, they are still being computed. */
export function TrendsRow({ trends }: { trends: Trends | undefined }) {
  const { t } = useTranslation();
  // A line needs two points. The row goes only if no series has them: with 1 and 5 points, both
  // cards stay. Unknown trends pass this test, so that the cards can show that they are loading.
  if (trends && SERIES.every(({ field }) => trends[field].length < 2)) return null;
  return (
    <CardRow columns="halves">
      {SERIES.map(({ name, field, color }) => {
        // Undefined while loading and for an empty series, and then the card has no figure. The
        // test below is on the point, not its value, so 0% is still shown. The chart also compares
        // all points with it: 80, 80, 80 is flat and gets the fixed percent scale, while 80, 82
        // leaves the scale to the chart.
        const last = trends?.[field].at(-1);
        // Names both the card and the chart inside it.
        const title = t(`analytics.trainerDashboard.trend.${name}`);
        return (
          <Card
            key={name}
            icon="chart-line"
            title={title}
            trailing={
              last && <span className="figures font-medium">{formatPercent(last.value)}</span>
            }
          >
            <CardContent data={trends?.[field]}>
              {(points) => (
                <MiniLineChart
                  label={title}
                  points={points.map(({ date, value }) => ({
                    label: formatDayShortMonth(date.slice(0, 10), NO_VALUE, NOMINAL_TZ),
                    value,
                  }))}
                  color={color}
                  height={100}
                  // An axis that hugs a flat line at 100% would end at 101%.
                  scale={
                    points.every(({ value }) => value === last?.value) ? PERCENT_SCALE : undefined
                  }
                  formatValue={formatPercent}
                  fill
                  showXLabels
                  showYLabels
                />
              )}
            </CardContent>
          </Card>
        );
      })}
    </CardRow>
  );
}

/** The same series as strips of bars. */
export function TrendStrips({ trends }: { trends: Trends }) {
  // The note appears only if both series are empty. If just one is, its strip is left out without
  // a word.
  const { t } = useTranslation();
  return (
    <Card icon="chart-line" title={t('analytics.portfolio.trendsTitle')}>
      {SERIES.every(({ field }) => trends[field].length === 0) && (
        <CardNote>{t('analytics.portfolio.noTrends')}</CardNote>
      )}
      {SERIES.map(({ name, field }) => (
        <TrendSpark
          key={name}
          label={t(`analytics.trainerDashboard.trend.${name}`)}
          points={trends[field]}
        />
      ))}
    </Card>
  );
}

/**
 * A single point is enough for a strip, unlike for the line charts. The bars are hidden from
 * screen readers, which get the label and the last value as text. Dates serve as keys, so they
 * must differ within a series.
 */
function TrendSpark({ label, points }: { label: string; points: readonly TimeSeriesPoint[] }) {
  const last = points.at(-1);
  if (!last) return null;
  // Has one height for each point, in the same order, as the bars look theirs up by index. They
  // are percentages of the strip's height.
  const heights = sparkHeights(points.map(({ value }) => value));
  return (
    <div className="flex items-center gap-3 py-1.5">
      <CutText text={label} className="w-56 flex-none text-foreground-muted" />
      <div aria-hidden className="flex h-8 flex-1 items-end gap-0.5">
        {points.map(({ date }, index) => (
          <div
            key={date}
            className="flex-1 rounded-t-xs bg-foreground/40"
            style={{ height: `${heights[index]}%` }}
          />
        ))}
      </div>
      <span className="figures w-10 text-right font-medium">{formatPercent(last.value)}</span>
    </div>
  );
}

/** The engagement bands of a portfolio, in the three forms that its pages show. */

import type { PortfolioMetrics } from '@shared/analytics/portfolio-metrics';
import { sum } from '@shared/core/numbers';
import { useTranslation } from 'react-i18next';
import { DonutChart } from '@/components/charts';
import { CardContent, MiniRow } from '@/components/report/report-layout';
import { Card, Mini } from '@/components/ui/card';
import { useChartColors } from '@/lib/chart-colors';
import { cn } from '@/lib/cn';
import { shareOf } from '@/lib/figures';
import { formatPercent } from '@/lib/format';
import { bandBgClass, bandLabel, bandShade } from '@/lib/labels/engagement-bands';

/**
 * Takes the type straight from the portfolio metrics, so a change to the shape of `clientSegments`
 * there shows up here as a type error.
 */
interface SegmentProps {
  segments: PortfolioMetrics['clientSegments'];
}

/**
 * Turns the bare counts into the rows that the donut, the bars and the legends draw from. Counts
 * of 3 and 1 have a total of 4, hence shares of 75 and 25: percentages, as the bars write them
 * straight into a CSS width. This is a hook, since the donut's shades come from the current chart
 * colours, so a caller must have its segments before it calls it.
 */
function useBands({ bands }: SegmentProps['segments']) {
  const { ramps } = useChartColors();
  const total = sum(bands.map(({ count }) => count));
  // Both colours go by the position in the list, not by the band's name. The order of `bands`
  // therefore decides them, and a list that was filtered or sorted before this step would give a
  // band another colour.
  return bands.map(({ band, count }, index) => ({
    label: bandLabel(band),
    value: count,
    share: shareOf(count, total),
    color: bandShade(ramps.engagement, index),
    background: bandBgClass(index),
  }));
}

type Bands = ReturnType<typeof useBands>;

/**
 * Sums the values again for the figure in the middle, so it counts clients and not percentages.
 * The chart's own legend is off because the callers draw theirs beside it.
 */
function BandDonut({
  bands,
  caption,
  size,
  ring,
}: {
  bands: Bands;
  caption: string;
  size: number;
  ring: number;
}) {
  return (
    <DonutChart
      segments={bands}
      size={size}
      thickness={ring}
      showLegend={false}
      centerLabel={sum(bands.map(({ value }) => value))}
      centerSub={caption}
      className="shrink-0"
    />
  );
}

/**
 * Leaves out bands with a share of 0: as flex children they would have no width but still add a
 * gap to the bar. Widths that add up to 100% fit despite the gaps because flex children shrink.
 * The bar is hidden from screen readers, and both callers repeat its figures as text.
 */
function StackedBands({ bands }: { bands: Bands }) {
  return (
    <div aria-hidden className="mb-3 flex h-2 gap-0.5 overflow-hidden rounded-full">
      {bands
        .filter(({ share }) => share > 0)
        .map(({ label, share, background }) => (
          <div key={label} className={background} style={{ width: `${share}%` }} />
        ))}
    </div>
  );
}

/**
 * Shows a band with no clients too, as its value and share of zero, unlike the stacked bar. The
 * fixed row height keeps the rows aligned when they stand in two columns.
 */
function BandLegend({ band: { label, value, share, background } }: { band: Bands[number] }) {
  return (
    <div className="figures flex h-6 items-center gap-2 text-foreground-muted">
      <span className={cn('size-2 rounded-full', background)} />
      <span className="flex-1">{label}</span>
      <span>
        <span className="font-medium text-foreground">{value}</span> ({formatPercent(share)})
      </span>
    </div>
  );
}

/** Without segments, they are still being computed. */
export function SegmentBreakdown({ segments }: Partial<SegmentProps>) {
  const { t } = useTranslation();
  return (
    <Card
      icon="chart-pie"
      title={t('analytics.ownerDashboard.clientSegmentsTitle')}
      note={t('analytics.ownerDashboard.byScore')}
    >
      <CardContent data={segments}>{(known) => <BandOverview segments={known} />}</CardContent>
    </Card>
  );
}

/**
 * Separate from the card because `useBands` needs known segments and a hook can't be called
 * conditionally: the card mounts this only once they are there. The legend's grid fills downwards,
 * three rows and then the second column, so it has room for six bands; a seventh would open a
 * third column.
 */
function BandOverview({ segments }: SegmentProps) {
  const { t } = useTranslation();
  const bands = useBands(segments);
  return (
    <div className="flex items-center gap-6">
      <BandDonut
        bands={bands}
        size={110}
        ring={24}
        caption={t('analytics.ownerDashboard.totalLabel')}
      />
      <div className="min-w-0 flex-1">
        <StackedBands bands={bands} />
        <div className="grid grid-flow-col grid-cols-2 grid-rows-3 gap-x-10">
          {bands.map((band) => (
            <BandLegend key={band.label} band={band} />
          ))}
        </div>
      </div>
    </div>
  );
}

/**
 * Takes segments that are already known, so it has no loading state. Each band gets a track of its
 * own instead of a part of one stacked bar, and a band at 0% keeps its row with an empty track.
 */
export function EngagementWidget({ segments }: SegmentProps) {
  const { t } = useTranslation();
  const bands = useBands(segments);
  return (
    <Card
      icon="chart-pie"
      title={t('analytics.trainerDashboard.engagementTitle')}
      note={t('analytics.ownerDashboard.byScore')}
    >
      <div className="flex items-center gap-6">
        <BandDonut
          bands={bands}
          size={100}
          ring={22}
          caption={t('analytics.trainerDashboard.clientsLabel')}
        />
        <div className="min-w-0 flex-1">
          {bands.map((band) => (
            <div key={band.label}>
              <BandLegend band={band} />
              <div className="h-1 rounded-full bg-surface-2">
                <div
                  className={cn('h-full rounded-full', band.background)}
                  style={{ width: `${band.share}%` }}
                />
              </div>
            </div>
          ))}
        </div>
      </div>
    </Card>
  );
}

/**
 * Prints only the counts below the bar; the shares show in nothing but its widths.
 */
export function SegmentBar({ segments }: SegmentProps) {
  const { t } = useTranslation();
  const bands = useBands(segments);
  return (
    <Card
      icon="chart-pie"
      title={t('analytics.portfolio.segmentationTitle')}
      note={t('analytics.ownerDashboard.byScore')}
    >
      <StackedBands bands={bands} />
      <MiniRow>
        {bands.map(({ label, value }) => (
          <Mini key={label} label={label} value={value} />
        ))}
      </MiniRow>
    </Card>
  );
}

import type { MetricSeries } from '@shared/metrics/series';
import { type ChartFrameProps, METRIC_CHART_HEIGHT } from '../frame/chart-frame';

/** The series arrives finished: these charts position and format, and compute no figure. */
export interface MetricChartBaseProps {
  series: Pick<MetricSeries, 'buckets' | 'rollingAverage' | 'periodMean'>;
  /** Null when today is outside the range. */
  todayIndex?: number | null;
  height?: number;
  /** Labels every mark instead of the y axis. There is room for that in a week, not in a month. */
  valueLabels?: boolean;
  formatValue: (value: number) => string;
  /** Null leaves the tick blank. */
  labelAt: (index: number) => string | null;
  /** The bucket under the pointer; see `useChartScrubber`. */
  activeIndex?: number | null;
  onScrub?: (index: number | null) => void;
  ariaLabel: string;
  className?: string;
}

/** What every metric chart passes to its frame. */
export const frameProps = (
  props: MetricChartBaseProps,
): Omit<ChartFrameProps, 'domainValues' | 'children'> => ({
  height: props.height ?? METRIC_CHART_HEIGHT,
  count: props.series.buckets.length,
  todayIndex: props.todayIndex ?? null,
  xLabelAt: props.labelAt,
  formatY: props.valueLabels ? undefined : props.formatValue,
  activeIndex: props.activeIndex ?? null,
  onScrub: props.onScrub,
  ariaLabel: props.ariaLabel,
  className: props.className,
});

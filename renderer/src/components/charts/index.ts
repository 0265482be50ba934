/**
 * Every chart of the pages. A chart draws the numbers it is given and computes none of its own;
 * null is a gap and never a zero. `npm run gallery` shows them all.
 */
export { gridTicks, niceDomain } from './drawing/domain';
export {
  CHART_PAD,
  ChartFrame,
  type ChartFrameProps,
  DEFAULT_CHART_WIDTH,
  METRIC_CHART_HEIGHT,
} from './frame/chart-frame';
export { ChartScrubber, type ChartScrubberProps, scrubIndexAt } from './frame/chart-scrubber';
export type { PlotGeometry } from './frame/plot-geometry';
export { type ChartScrubberState, useChartScrubber } from './frame/use-chart-scrubber';
export { BarChart, type BarChartItem, type BarChartProps } from './general/bar-chart';
export { DonutChart, type DonutChartProps, type DonutSegment } from './general/donut-chart';
export { FunnelChart, type FunnelChartProps, type FunnelStage } from './general/funnel-chart';
export { MiniLineChart, type MiniLineChartProps } from './general/mini-line-chart';
export type { LineChartPoint, LineChartSeries } from './general/mini-line-layout';
export { type RadarAxis, RadarChart, type RadarChartProps } from './general/radar-chart';
export {
  type RetentionCell,
  RetentionHeatmap,
  type RetentionHeatmapProps,
} from './general/retention-heatmap';
export { ScatterPlot, type ScatterPlotProps, type ScatterPoint } from './general/scatter-plot';
export {
  type DivergingBarRow,
  DivergingBars,
  type DivergingBarsProps,
  MAX_FILL,
} from './insights/diverging-bars';
export { type LoadRecoveryDay, medianOf, RECENT_DAYS } from './insights/load-recovery';
export {
  LoadRecoveryScatter,
  type LoadRecoveryScatterProps,
} from './insights/load-recovery-scatter';
export { LoadRecoverySeries, type LoadRecoverySeriesProps } from './insights/load-recovery-series';
export { ScoreArc, type ScoreArcProps, scoreArcPath } from './insights/score-arc';
export { TrackBar, type TrackBarProps } from './insights/track-bar';
export { BandDotChart, type BandDotChartProps } from './metric/band-dot-chart';
export { DayBarChart, type DayBarChartProps } from './metric/day-bar-chart';
export type { MetricChartBaseProps } from './metric/metric-chart-props';
export { RangeBarChart, type RangeBarChartProps } from './metric/range-bar-chart';
export { ScaleDotChart, type ScaleDotChartProps } from './metric/scale-dot-chart';
export { TrendLineChart, type TrendLineChartProps } from './metric/trend-line-chart';
export { Hypnogram, type HypnogramProps, type HypnogramSegment } from './sleep/hypnogram';
export {
  type NightMiniBar,
  NightMiniChart,
  type NightMiniChartProps,
} from './sleep/night-mini-chart';
export type { SleepPhaseRow } from './sleep/phase-rows';
export { SLEEP_STAGE_COLOR, SLEEP_STAGES, type SleepStage } from './sleep/sleep-stages';
export {
  type SleepNight,
  StackedNightChart,
  type StackedNightChartProps,
} from './sleep/stacked-night-chart';

import { useThemeStore } from '@/stores/theme-store';
import { CHART_COLORS, type ChartColorSet, type ChartRamp } from '@/styles/chart-colors.generated';

/** The palette of the theme on screen. */
export const useChartColors = (): ChartColorSet =>
  CHART_COLORS[useThemeStore((state) => state.resolved)];

/** Starts over after the last colour: an eighth could not be told from the others. */
export const seriesColor = ({ series }: ChartColorSet, index: number): string =>
  series.at(index % series.length) ?? series[0];

/** An index past either end gets the nearest step. */
export const rampStep = (ramp: ChartRamp, index: number): string =>
  ramp[Math.min(Math.floor(index), ramp.length - 1)] ?? ramp[0];

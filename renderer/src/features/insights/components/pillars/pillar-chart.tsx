import type { MetricSeries } from '@shared/metrics/series';
import type { ComponentType } from 'react';
import type { MetricChartBaseProps } from '@/components/charts';
import { n0 } from '../../lib/pack-format';
import { trendLabelAt } from '../../lib/pillar-series';

interface PillarChartProps {
  chart: ComponentType<MetricChartBaseProps>;
  series: MetricSeries;
  label: string;
  height?: number;
  /** At most so many days are named on the axis. */
  ticks?: number;
}

/** A pillar's series, which always ends today, in one of the metric charts. */
export function PillarChart({
  chart: Chart,
  series,
  label,
  height = 220,
  ticks,
}: PillarChartProps) {
  return (
    <Chart
      series={series}
      height={height}
      todayIndex={series.buckets.length - 1}
      formatValue={n0}
      labelAt={(index) => trendLabelAt(series, index, ticks)}
      ariaLabel={label}
    />
  );
}

/*
 * Draws a metric's buckets as dots over the ribbon of their usual range and a line through its
 * centre. The series is first sorted into dots, ribbons and medians, which also give the span of
 * the value axis. The frame then calls back with a plot that turns a slot index and a value into
 * coordinates, and the layers are painted back to front. Whether a dot counts as outside is read
 * from the bucket's marker, not worked out from the band here.
 */
import { isFiniteNumber } from '@shared/core/guards';
import { clamp } from '@shared/core/numbers';
import { METRIC_MARKER_OUTSIDE_BAND } from '@shared/metrics/band';
import { knownPoints, pointRuns, type SlotPoint } from '@/lib/point-runs';
import { INK, STROKE } from '../drawing/ink';
import { ChartFrame } from '../frame/chart-frame';
import { lineThrough, type PlotGeometry } from '../frame/plot-geometry';
import { Ribbon, ValueLabels, valuesOf } from './marks';
import { frameProps, type MetricChartBaseProps } from './metric-chart-props';

export interface BandDotChartProps extends MetricChartBaseProps {
  /** Joins the dots; they read better without it from a month on. */
  connector?: boolean;
}

/** Values against the client's own usual range. Outside it a dot is a square, not just coloured. */
export function BandDotChart(props: BandDotChartProps) {
  const { buckets } = props.series;
  const points = knownPoints(buckets.map(({ value }) => value));
  // A band needs both bounds; a bucket with one missing becomes null and ends the run. Bands on
  // buckets 0, 1 and 3 give two runs, so no ribbon is stretched over bucket 2.
  const ribbons = pointRuns(
    buckets.map(({ band: { lower, upper } }) =>
      isFiniteNumber(lower) && isFiniteNumber(upper) ? { lower, upper } : null,
    ),
  );
  const medians = pointRuns(buckets.map(({ band }) => band.centre));
  // The band's edges count too: with values near 50 and a band from 45 to 55, an axis fitted to
  // the values alone could push the ribbon out of the plot.
  const domainValues = [
    ...valuesOf(points, ...medians),
    ...ribbons.flat().flatMap(({ value }) => [value.lower, value.upper]),
  ];

  return (
    <ChartFrame {...frameProps(props)} domainValues={domainValues}>
      {(plot) => (
        <>
          {ribbons.map((run) => (
            <Ribbon key={run[0]?.i} mark="band-area" plot={plot} points={run} />
          ))}
          {medians.map((run) => (
            <polyline
              key={run[0]?.i}
              data-mark="band-median"
              points={lineThrough(plot, run)}
              {...STROKE.mean}
            />
          ))}
          {props.connector && points.length > 1 && (
            <polyline
              data-mark="band-connector"
              points={lineThrough(plot, points)}
              {...STROKE.thin}
            />
          )}
          {points.map((point) => (
            <Marker
              key={point.i}
              plot={plot}
              point={point}
              isOutside={buckets[point.i]?.marker === METRIC_MARKER_OUTSIDE_BAND}
              isActive={point.i === props.activeIndex}
            />
          ))}
          {props.valueLabels && (
            <ValueLabels plot={plot} points={points} format={props.formatValue} />
          )}
        </>
      )}
    </ChartFrame>
  );
}

interface MarkerProps {
  plot: PlotGeometry;
  point: SlotPoint;
  isOutside: boolean;
  isActive: boolean;
}

/** Under the pointer it only grows: here the accent means "outside". */
function Marker({ plot, point, isOutside, isActive }: MarkerProps) {
  const [x, y] = [plot.centreX(point.i), plot.y(point.value)];
  // In a narrow plot of many days the dots would run into dashes.
  const radius = isActive ? 4 : clamp(plot.slot / 2, 1.25, 2.5);
  if (!isOutside) {
    return <circle data-mark="marker-inside" cx={x} cy={y} r={radius} fill={INK.foreground} />;
  }
  // Half the side of the square: at radius 2.5 it is 6 wide against the circle's 5.
  const half = radius + 0.5;
  return (
    <rect
      data-mark="marker-outside"
      x={x - half}
      y={y - half}
      width={2 * half}
      height={2 * half}
      fill={INK.accent}
    />
  );
}

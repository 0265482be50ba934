import { isFiniteNumber } from '@shared/core/guards';
import type { MetricRollingRangePoint } from '@shared/metrics/series';
import { knownPoints } from '@/lib/point-runs';
import { pointList, type Vertex } from '../drawing/coordinates';
import { INK, STROKE } from '../drawing/ink';
import { ChartFrame } from '../frame/chart-frame';
import { levelAt, lineThrough, verticesOf } from '../frame/plot-geometry';
import { Dot, Ribbon, ValueLabels, valuesOf } from './marks';
import { frameProps, type MetricChartBaseProps } from './metric-chart-props';

export interface TrendLineChartProps extends MetricChartBaseProps {
  /** `step` is for records: one holds until the next, and nothing between them was ever lifted. */
  mode?: 'line' | 'step';
  /** The lowest and highest value of seven days, for each day. */
  band?: readonly MetricRollingRangePoint[];
  /** The previous period, aligned by bucket. */
  previous?: readonly (number | null)[];
  bestIndex?: number | null;
  /** The value axis spans at least this much, so that small changes look small. */
  minSpan?: number | undefined;
  /** The grid lines are round in this unit. */
  unit?: number;
}

const staircase = (vertices: readonly Vertex[]): Vertex[] =>
  vertices.flatMap((vertex, index): Vertex[] => {
    const before = vertices[index - 1];
    return before ? [[vertex[0], before[1]], vertex] : [vertex];
  });

/** Any value over time. The line joins the readings across a gap; only readings get a dot. */
export function TrendLineChart(props: TrendLineChartProps) {
  const { series, mode = 'line', band = [], bestIndex, activeIndex } = props;
  const { buckets, rollingAverage } = series;
  const perBucket = <T extends { readonly x: string }>(days: readonly T[]) => {
    const byDay = new Map(days.map((day) => [day.x, day]));
    return buckets.map(({ x }) => byDay.get(x));
  };

  const points = knownPoints(buckets.map(({ value }) => value));
  const envelope = knownPoints(perBucket(band));
  // A longer previous month has days for which this one has no slot.
  const previous = knownPoints(props.previous?.slice(0, buckets.length) ?? []);
  const hasMean = mode === 'line' && rollingAverage.length > 1;
  const mean = hasMean ? knownPoints(perBucket(rollingAverage).map((day) => day?.value)) : [];
  const goal = buckets.map((bucket) => bucket.goal).find(isFiniteNumber);
  const domainValues = [
    ...valuesOf(points, previous, mean),
    ...band.flatMap(({ lower, upper }) => [lower, upper]),
    goal,
  ].filter(isFiniteNumber);

  return (
    <ChartFrame
      {...frameProps(props)}
      domainValues={domainValues}
      scale={{ minSpan: props.minSpan, unit: props.unit }}
    >
      {(plot) => {
        const vertices = verticesOf(plot, points);
        return (
          <>
            {envelope.length > 1 && <Ribbon mark="trend-band" plot={plot} points={envelope} />}
            {previous.length > 0 && (
              <polyline
                data-mark="previous-period"
                points={lineThrough(plot, previous)}
                {...STROKE.previous}
              />
            )}
            {goal !== undefined && (
              <line data-mark="goal-line" {...levelAt(plot, goal)} {...STROKE.goal} />
            )}
            {mean.length > 0 && (
              <polyline
                data-mark="rolling-mean"
                points={lineThrough(plot, mean)}
                {...STROKE.mean}
              />
            )}
            {points.length > 1 && (
              <polyline
                data-mark={mode === 'step' ? 'step-line' : 'trend-line'}
                points={pointList(mode === 'step' ? staircase(vertices) : vertices)}
                stroke={INK.foreground}
                {...STROKE.series}
              />
            )}
            {points.map((point) => (
              <Dot
                key={point.i}
                mark="trend-point"
                plot={plot}
                point={point}
                isLit={point.i === bestIndex || point.i === activeIndex}
              />
            ))}
            {props.valueLabels && (
              <ValueLabels plot={plot} points={points} format={props.formatValue} />
            )}
          </>
        );
      }}
    </ChartFrame>
  );
}

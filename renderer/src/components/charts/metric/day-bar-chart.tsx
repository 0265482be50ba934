/*
 * Draws bucket totals as bars, with a stepped line for their goals and a level line for the mean
 * of the period. Gaps are dropped before anything is drawn, but the points keep their slot index,
 * which places bar, goal and label in the same column. The axis is made to include zero because
 * the bars are measured from there.
 */
import { isFiniteNumber } from '@shared/core/guards';
import { knownPoints } from '@/lib/point-runs';
import { barSpan, pointList, type Vertex } from '../drawing/coordinates';
import { INK, STROKE } from '../drawing/ink';
import { ChartFrame } from '../frame/chart-frame';
import { barColumn, levelAt } from '../frame/plot-geometry';
import { ValueLabels, valuesOf } from './marks';
import { frameProps, type MetricChartBaseProps } from './metric-chart-props';

export type DayBarChartProps = MetricChartBaseProps;

/** Totals as bars from zero. A bucket's goal is already scaled to its week or month. */
export function DayBarChart(props: DayBarChartProps) {
  const { series, todayIndex, activeIndex } = props;
  const { buckets, periodMean } = series;
  const bars = knownPoints(buckets.map(({ value }) => value));
  // A goal yields two vertices, at the left and right edge of its slot, so the line runs flat
  // through a bucket and steps at the boundary: goals of 100 and 50 give four vertices at two
  // heights.
  const goals = knownPoints(buckets.map(({ goal }) => goal));
  // A goal or mean above the tallest bar has to stretch the axis, or its line would leave the
  // plot.
  const domainValues = [...valuesOf(bars, goals), periodMean].filter(isFiniteNumber);

  return (
    <ChartFrame {...frameProps(props)} domainValues={domainValues} includeZero>
      {(plot) => (
        <>
          {bars.map(({ i, value }) => (
            <rect
              key={i}
              data-mark={i === todayIndex ? 'bar-today' : 'bar-past'}
              {...barColumn(plot, i)}
              {...barSpan(plot.y(0), plot.y(value))}
              rx={1.5}
              fill={i === todayIndex || i === activeIndex ? INK.accent : INK.past}
            />
          ))}
          {goals.length > 0 && (
            <polyline
              data-mark="goal-line"
              points={pointList(
                goals.flatMap(({ i, value }): Vertex[] => [
                  [plot.bandX(i), plot.y(value)],
                  [plot.bandX(i + 1), plot.y(value)],
                ]),
              )}
              {...STROKE.goal}
            />
          )}
          {isFiniteNumber(periodMean) && (
            <line data-mark="period-mean" {...levelAt(plot, periodMean)} {...STROKE.mean} />
          )}
          {props.valueLabels && (
            <ValueLabels plot={plot} points={bars} format={props.formatValue} offset={-4} />
          )}
        </>
      )}
    </ChartFrame>
  );
}

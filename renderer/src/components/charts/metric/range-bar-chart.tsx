/*
 * Draws paired readings as floating bars, with thin ticks for the spread within a bucket and a
 * level line for each mean. Buckets are first narrowed to complete pairs, which supply bars, ticks
 * and labels alike. The axis is fitted separately, from the figures of the whole series, and the
 * frame then hands back the plot that places the marks. Labels sit above the upper end and below
 * the lower one, which takes extra room at the foot.
 */
import { isFiniteNumber } from '@shared/core/guards';
import { knownPoints } from '@/lib/point-runs';
import { barSpan } from '../drawing/coordinates';
import { INK, STROKE } from '../drawing/ink';
import { ChartFrame } from '../frame/chart-frame';
import { barColumn, levelAt, type PlotGeometry } from '../frame/plot-geometry';
import { ValueLabels } from './marks';
import { frameProps, type MetricChartBaseProps } from './metric-chart-props';

const LOWER_LABEL_OFFSET = 10;

export interface RangeBarChartProps extends MetricChartBaseProps {
  /** The mean of the lower values; that of the upper ones is the series' `periodMean`. */
  secondaryPeriodMean?: number | null;
}

/** A pair such as blood pressure, as one floating bar. Half a pair is not a reading. */
export function RangeBarChart(props: RangeBarChartProps) {
  const { series, todayIndex, activeIndex, valueLabels, formatValue } = props;
  const pairs = knownPoints(
    series.buckets.map((bucket) => {
      // The copy of the bucket keeps its minima and maxima at hand for the ticks. 132 over null
      // becomes null and is dropped, where a zero would pass as a reading.
      const { value: upper, secondaryValue: lower } = bucket;
      return isFiniteNumber(upper) && isFiniteNumber(lower) ? { ...bucket, upper, lower } : null;
    }),
  );
  const side = (name: 'upper' | 'lower') =>
    pairs.map(({ i, value }) => ({ i, value: value[name] }));
  const means = [series.periodMean, props.secondaryPeriodMean];
  // Minima and maxima can lie beyond the values that end a bar, so an axis fitted to the bars
  // alone could cut off the ticks.
  const domainValues = series.buckets
    .flatMap((b) => [b.value, b.min, b.max, b.secondaryValue, b.secondaryMin, b.secondaryMax])
    .concat(means.filter(isFiniteNumber))
    .filter(isFiniteNumber);

  return (
    <ChartFrame
      {...frameProps(props)}
      domainValues={domainValues}
      footroom={valueLabels ? LOWER_LABEL_OFFSET + 4 : 0}
    >
      {(plot) => (
        <>
          {pairs.map(({ i, value: pair }) => {
            // Half of this column's width serves as the corner radius, which rounds the ends of
            // the bar.
            const column = barColumn(plot, i, { gap: 6, widest: 14 });
            return (
              <g key={i}>
                <rect
                  data-mark="range-bar"
                  {...column}
                  {...barSpan(plot.y(pair.lower), plot.y(pair.upper))}
                  rx={column.width / 2}
                  fill={i === activeIndex || i === todayIndex ? INK.accent : INK.foreground}
                />
                <Spread mark="range-tick-primary" plot={plot} i={i} min={pair.min} max={pair.max} />
                <Spread
                  mark="range-tick-secondary"
                  plot={plot}
                  i={i}
                  min={pair.secondaryMin}
                  max={pair.secondaryMax}
                />
              </g>
            );
          })}
          {knownPoints(means).map(({ i, value }) => (
            <line key={i} data-mark="mean-pair-line" {...levelAt(plot, value)} {...STROKE.mean} />
          ))}
          {valueLabels && (
            <>
              <ValueLabels plot={plot} points={side('upper')} format={formatValue} offset={-5} />
              <ValueLabels
                plot={plot}
                points={side('lower')}
                format={formatValue}
                offset={LOWER_LABEL_OFFSET}
              />
            </>
          )}
        </>
      )}
    </ChartFrame>
  );
}

interface SpreadProps {
  plot: PlotGeometry;
  i: number;
  min: number | null;
  max: number | null;
  mark: string;
}

/** How far the readings of one bucket are apart, which their mean would hide. */
function Spread({ plot, i, min, max, mark }: SpreadProps) {
  // Equal ends, such as 88 and 88, have no spread to show and draw no tick; nor does a bucket with
  // either end missing.
  if (!isFiniteNumber(min) || !isFiniteNumber(max) || max <= min) return null;
  const x = plot.centreX(i);
  return <line data-mark={mark} x1={x} x2={x} y1={plot.y(min)} y2={plot.y(max)} {...STROKE.thin} />;
}

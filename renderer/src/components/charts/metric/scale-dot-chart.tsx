import { isFiniteNumber } from '@shared/core/guards';
import { knownPoints } from '@/lib/point-runs';
import { ChartFrame, type ChartFrameProps } from '../frame/chart-frame';
import { Dot, ValueLabels, valuesOf } from './marks';
import { frameProps, type MetricChartBaseProps } from './metric-chart-props';

export const WORD_AXIS_WIDTH = 76;

/** More steps than this come from a mistyped reading, and could not be told apart. */
const MAX_WORD_STEPS = 24;

export interface ScaleDotChartProps extends MetricChartBaseProps {
  /** Without these the axis fits the values. */
  scaleMin?: number;
  scaleMax?: number;
  /** For a scale whose steps are words. */
  axisWords?: Readonly<Partial<Record<number, string>>>;
}

/** A tick on every whole step that the scale and the values reach. */
function wholeSteps(values: readonly number[]): ChartFrameProps['scale'] {
  if (values.length === 0) return undefined;
  const floor = Math.floor(Math.min(...values));
  const ceil = Math.ceil(Math.max(...values));
  const length = ceil - floor + 1;
  if (length > MAX_WORD_STEPS) return { floor, ceil };
  return { floor, ceil, steps: Array.from({ length }, (_, index) => floor + index) };
}

/** Answers on a fixed scale. No line joins them: it would draw answers that were never given. */
export function ScaleDotChart(props: ScaleDotChartProps) {
  const { series, scaleMin, scaleMax, axisWords, activeIndex, todayIndex } = props;
  const points = knownPoints(series.buckets.map(({ value }) => value));
  const values = valuesOf(points);
  const formatValue = (value: number) => axisWords?.[value] ?? props.formatValue(value);
  const scale = axisWords
    ? wholeSteps([...values, scaleMin, scaleMax].filter(isFiniteNumber))
    : { floor: scaleMin, ceil: scaleMax, minStep: 1 };

  return (
    <ChartFrame
      {...frameProps({ ...props, formatValue })}
      domainValues={values}
      scale={scale}
      gutter={axisWords && WORD_AXIS_WIDTH}
    >
      {(plot) => (
        <>
          {points.map((point) => (
            <Dot
              key={point.i}
              mark="scale-dot"
              plot={plot}
              point={point}
              isLit={point.i === activeIndex || point.i === todayIndex}
            />
          ))}
          {props.valueLabels && <ValueLabels plot={plot} points={points} format={formatValue} />}
        </>
      )}
    </ChartFrame>
  );
}

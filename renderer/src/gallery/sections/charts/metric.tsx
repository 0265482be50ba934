/*
 * Shows the metric charts with made-up readings. Each example gives Metric a profile and a reading
 * function; Metric builds the daily values, turns them into a series with the app's own code, and
 * passes that with shared props to the chart in its child function. The figure above and the chart
 * below share one active index, so scrubbing the chart changes the figure.
 */
import { buildMetricSeries, type MetricSeriesInput } from '@shared/metrics/build-series';
import { metricRollingRange } from '@shared/metrics/rolling';
import type { MetricSeries } from '@shared/metrics/series';
import { bestBucketIndex } from '@shared/metrics/series-head';
import type { ReactNode } from 'react';
import {
  BandDotChart,
  DayBarChart,
  type MetricChartBaseProps,
  RangeBarChart,
  ScaleDotChart,
  TrendLineChart,
  useChartScrubber,
} from '@/components/charts';
import { formatDayMonth, formatUpTo, NO_VALUE, parseDayKey } from '@/lib/format';
import { EveryFill, type Fill, isMissing, lastDays, TODAY, wobble } from './samples';

/**
 * Gives the value for a day's index in the sample, not for a date.
 */
type Reading = (n: number) => number;

/**
 * A missing day is left out entirely instead of getting a null value. The indexes still count all
 * days, so the readings after a gap do not shift.
 */
const daily = (fill: Fill, reading: Reading) =>
  lastDays(56).flatMap((day, n) => (isMissing(fill, n) ? [] : { day, value: reading(n) }));

interface MetricProps {
  name: string;
  fill: Fill;
  profileId: MetricSeriesInput['profileId'];
  reading: Reading;
  /**
   * A second value for the same day, such as the lower blood pressure. It goes through `daily`
   * with the same fill, so both values are missing on the same days.
   */
  secondary?: Reading;
  goal?: number;
  decimals?: number;
  children: (props: MetricChartBaseProps & { series: MetricSeries }) => ReactNode;
}

/** A chart under its figure, as on a metric's page: a month when filled, else a week. */
function Metric({
  name,
  fill,
  profileId,
  reading,
  secondary,
  goal,
  decimals = 0,
  children,
}: MetricProps) {
  // The 56 sample days go in whatever the timeframe, so there are readings from before the week or
  // month shown. With the empty fill the goal is null, even if the example has one.
  const series = buildMetricSeries({
    profileId,
    daily: daily(fill, reading),
    secondaryDaily: secondary && daily(fill, secondary),
    timeframeId: fill === 'filled' ? 'month' : 'week',
    anchor: TODAY,
    goalValue: fill === 'empty' ? null : goal,
  });
  const { activeIndex, setActiveIndex } = useChartScrubber(fill);
  const formatValue = (value: number) => formatUpTo(value, decimals);
  // With no active index, -1 picks the last bucket. A series without buckets, or a bucket without
  // a value, gives null and shows NO_VALUE; a real 0 is still printed as a figure.
  const figure = series.buckets.at(activeIndex ?? -1)?.value ?? null;
  return (
    <>
      <output className="figures block font-semibold text-base">
        {figure === null ? NO_VALUE : formatValue(figure)}
      </output>
      {children({
        series,
        todayIndex: series.buckets.length - 1,
        height: 180,
        valueLabels: fill === 'with gaps',
        formatValue,
        // The label comes from the bucket's own day key, so it stays right where the position
        // alone would not tell the date.
        labelAt: (index) => formatDayMonth(parseDayKey(series.buckets[index]?.x)),
        activeIndex,
        onScrub: setActiveIndex,
        ariaLabel: `${name}, ${fill}`,
      })}
    </>
  );
}

/**
 * Falls by 0.05 a day from 84, so without the wobble day 20 gives 83. It is a shared function
 * because the band and the previous line must follow the same curve as the chart's own readings.
 */
const weight: Reading = (n) => 84 - n * 0.05 + wobble(n) * 0.6;
/**
 * The keys are the whole steps from scaleMin to scaleMax in the last example. Its reading for day
 * 40 is 5, one step above that scale and without a word here.
 */
const FLOW = { 1: 'Spotting', 2: 'Light', 3: 'Medium', 4: 'Heavy' };

/**
 * Some readings are edge cases: day 53 of the steps is a true 0, not a missing day. The squat
 * moves in steps of 2.5, so day 12 with no wobble gives 90 + 2 × 2.5 = 95. The weight's band is
 * computed from all sample days and only then cut to the displayed period, so its first visible
 * points can draw on earlier days. Its previous line, filled only, is the same curve read four
 * indexes earlier. BandDotChart's connector follows `valueLabels`, and so is on only with gaps.
 */
export function MetricCharts() {
  return (
    <>
      <EveryFill name="DayBarChart">
        {(fill) => (
          <Metric
            name="Steps"
            fill={fill}
            profileId="P3"
            goal={10_000}
            reading={(n) => (n === 53 ? 0 : 8600 + wobble(n) * 4000)}
          >
            {(props) => <DayBarChart {...props} />}
          </Metric>
        )}
      </EveryFill>
      <EveryFill name="TrendLineChart">
        {(fill) => (
          <Metric
            name="Weight"
            fill={fill}
            profileId="P1"
            goal={80.5}
            decimals={1}
            reading={weight}
          >
            {(props) => (
              <TrendLineChart
                {...props}
                band={metricRollingRange(daily(fill, weight)).filter(
                  ({ x }) => x >= props.series.displayStart,
                )}
                previous={
                  fill === 'filled' ? props.series.buckets.map((_, n) => weight(n - 4)) : []
                }
              />
            )}
          </Metric>
        )}
      </EveryFill>
      <EveryFill name="TrendLineChart in steps">
        {(fill) => (
          <Metric
            name="Best squat"
            fill={fill}
            profileId="P7"
            decimals={1}
            reading={(n) => 90 + Math.round(n / 6 + wobble(n)) * 2.5}
          >
            {(props) => (
              <TrendLineChart
                {...props}
                mode="step"
                bestIndex={bestBucketIndex(props.series.buckets)}
              />
            )}
          </Metric>
        )}
      </EveryFill>
      <EveryFill name="BandDotChart">
        {(fill) => (
          <Metric
            name="Resting pulse"
            fill={fill}
            profileId="P2"
            reading={(n) => 54 + Math.round(wobble(n) * 5)}
          >
            {(props) => <BandDotChart {...props} connector={props.valueLabels} />}
          </Metric>
        )}
      </EveryFill>
      <EveryFill name="RangeBarChart">
        {(fill) => (
          <Metric
            name="Blood pressure"
            fill={fill}
            profileId="P5"
            reading={(n) => 131 + wobble(n) * 9}
            secondary={(n) => 84 + wobble(n + 2) * 4}
          >
            {(props) => (
              <RangeBarChart {...props} secondaryPeriodMean={fill === 'empty' ? null : 84} />
            )}
          </Metric>
        )}
      </EveryFill>
      <EveryFill name="ScaleDotChart">
        {(fill) => (
          <Metric
            name="Mood"
            fill={fill}
            profileId="P6"
            reading={(n) => 7 + Math.round(wobble(n) * 2)}
          >
            {(props) => <ScaleDotChart {...props} scaleMin={1} scaleMax={10} />}
          </Metric>
        )}
      </EveryFill>
      <EveryFill name="ScaleDotChart in words">
        {(fill) => (
          <Metric
            name="Flow"
            fill={fill}
            profileId="P6"
            reading={(n) => (n === 40 ? 5 : 2 + Math.round(wobble(n) * 1.4))}
          >
            {(props) => <ScaleDotChart {...props} scaleMin={1} scaleMax={4} axisWords={FLOW} />}
          </Metric>
        )}
      </EveryFill>
    </>
  );
}

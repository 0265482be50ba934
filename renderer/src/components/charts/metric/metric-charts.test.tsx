/*
 * Renders five metric charts and reads the drawn SVG back through its data-mark names: how many
 * marks there are, where they lie and how they are filled. A first block puts the same gaps, zeros
 * and labels through each chart; the later ones check what is particular to one. `chartOf` builds
 * the props from bare values, with overrides per bucket and for the series.
 */
import { emptyMetricBand } from '@shared/metrics/band';
import type { MetricBucket } from '@shared/metrics/series';
import { render } from '@testing-library/react';
import { describe, expect, it } from 'vitest';
import { attributesOf, marks, numbersOf, textsOf, verticesOf } from '@/test/chart-marks';
import { INK } from '../drawing/ink';
import { BandDotChart } from './band-dot-chart';
import { DayBarChart } from './day-bar-chart';
import type { MetricChartBaseProps } from './metric-chart-props';
import { RangeBarChart } from './range-bar-chart';
import { ScaleDotChart } from './scale-dot-chart';
import { TrendLineChart } from './trend-line-chart';

/**
 * The y of the two ends of the value axis; a value halfway between them lies at 110.
 */
const [PLOT_TOP, PLOT_BOTTOM] = [20, 200];
const day = (index: number) => `2026-09-0${index + 1}`;

/**
 * The secondary value lies 40 below the first, so that a bare number is already a whole pair for
 * RangeBarChart.
 */
const bucket = (value: number | null, index: number): MetricBucket => ({
  x: day(index),
  end: day(index),
  label: day(index),
  value,
  count: 1,
  min: null,
  max: null,
  band: emptyMetricBand(),
  marker: 'circle',
  goal: null,
  secondaryValue: value === null ? null : value - 40,
  secondaryMin: null,
  secondaryMax: null,
});

function chartOf(
  values: readonly (number | null)[],
  fields: readonly Partial<MetricBucket>[] = [],
  series: Partial<MetricChartBaseProps['series']> = {},
): MetricChartBaseProps {
  const buckets = values.map((value, index) => ({ ...bucket(value, index), ...fields[index] }));
  return {
    series: { buckets, rollingAverage: [], periodMean: null, ...series },
    formatValue: String,
    labelAt: () => null,
    ariaLabel: 'Chart',
  };
}

describe.each([
  ['trend-point', TrendLineChart],
  ['bar-past', DayBarChart],
  ['marker-inside', BandDotChart],
  ['range-bar', RangeBarChart],
  ['scale-dot', ScaleDotChart],
])('a chart of %s marks', (mark, Chart) => {
  // The rows are wrapped once more because `it.each` spreads a row into arguments: `[[]]` passes
  // one empty list.
  it.each([[[]], [[null, null]], [[70]], [[0, 0]], [[5, null, 0]]])(
    'draws one for each value of %j, none for a gap',
    (values) => {
      const { container } = render(<Chart {...chartOf(values)} todayIndex={null} />);
      const known = values.filter((value) => value !== null).length;
      expect(marks(mark)).toHaveLength(known);
      expect(marks('y-label').length > 0).toBe(known > 0);
      expect(container.innerHTML).not.toMatch(/NaN|Infinity/);
    },
  );

  it('labels its marks instead of its axis, within the drawing and clear of the x labels', () => {
    render(<Chart {...chartOf([140, 120])} valueLabels />);
    expect(textsOf('value-label')).toEqual(expect.arrayContaining(['140', '120']));
    expect(marks('y-label')).toEqual([]);
    expect(numbersOf('value-label', 'y').filter((y) => y < 12 || y > PLOT_BOTTOM)).toEqual([]);
  });
});

describe('TrendLineChart', () => {
  const rollingAverage = [200, 105, 104].map((value, index) => ({ x: day(index), value }));

  it('joins its line across a gap, and keeps everything it draws within the plot', () => {
    const band = [0, 2].map((index) => ({ x: day(index), lower: 20, upper: 120 }));
    const chart = chartOf([100, null, 105], [{}, { goal: 90 }], { rollingAverage });
    render(<TrendLineChart {...chart} band={band} previous={[null, 60, 70, 80]} />);
    const lines = ['trend-band', 'previous-period', 'rolling-mean', 'trend-line'].flatMap(
      verticesOf,
    );
    // The band covers days 0 and 2, so its outline has two points above and two below. The
    // previous period loses its null and its fourth value, for which there is no slot; the trend
    // line joins 100 and 105.
    expect(lines.map((line) => line.length)).toEqual([4, 2, 3, 2]);
    expect(lines.flat().filter(({ y }) => y < PLOT_TOP || y > PLOT_BOTTOM)).toEqual([]);
    expect(marks('goal-line')).toHaveLength(1);
  });

  it('draws a single value of the previous period across its slot', () => {
    render(<TrendLineChart {...chartOf([100, 110])} previous={[null, 105]} />);
    const [[from, to] = []] = verticesOf('previous-period');
    expect(Number(to?.x) - Number(from?.x)).toBeGreaterThan(100);
  });

  it('holds a record until the next one, lights the best and draws no mean of records', () => {
    render(
      <TrendLineChart
        {...chartOf([100, 110, 105], [], { rollingAverage })}
        mode="step"
        bestIndex={1}
        previous={[null]}
      />,
    );
    // The axis runs from 100 to 110, so 105 lies midway, at y 110. A step first moves across at
    // the old height, then to the new one. Had the rolling mean of 200 counted towards the axis,
    // the record of 110 would not reach the top.
    expect(verticesOf('step-line')[0]?.map(({ y }) => y)).toEqual([200, 200, 20, 20, 110]);
    expect(attributesOf('trend-point', 'fill')).toEqual([
      INK.foreground,
      INK.accent,
      INK.foreground,
    ]);
    expect([...marks('rolling-mean'), ...marks('previous-period')]).toEqual([]);
  });
});

describe('DayBarChart', () => {
  it('draws from zero, a zero as a sliver, and lights today and the scrubbed bar', () => {
    render(<DayBarChart {...chartOf([10, 5, 0, 8])} todayIndex={3} activeIndex={1} />);
    expect(numbersOf('bar-past', 'height')).toEqual([180, 90, 1]);
    expect(attributesOf('bar-past', 'fill')).toEqual([INK.past, INK.accent, INK.past]);
    expect(attributesOf('bar-today', 'fill')).toEqual([INK.accent]);
  });

  it("steps its goal line at each bucket's own goal", () => {
    render(
      <DayBarChart
        {...chartOf([1, 1], [{ goal: 100, count: 7 }, { goal: 50 }], { periodMean: 25 })}
      />,
    );
    // 100 is the top of the axis, 50 is halfway, and the mean of 25 lies at 200 - 180 / 4 = 155.
    // The count of 7 must not multiply the goal.
    expect(verticesOf('goal-line')[0]?.map(({ y }) => y)).toEqual([20, 20, 110, 110]);
    expect(numbersOf('period-mean', 'y1')).toEqual([155]);
  });
});

it('BandDotChart trusts the marker it is given, and draws a band only where there is one', () => {
  // The first bucket holds 50, inside the band, yet is marked as a square; the second holds 92
  // with the default circle. The marker decides, so three circles lie to the right of the square.
  const band = { ...emptyMetricBand(), lower: 45, centre: 50, upper: 55 };
  render(
    <BandDotChart
      {...chartOf([50, 92, 50, 50], [{ band, marker: 'square' }, { band }, {}, { band }])}
    />,
  );
  const [square = 0] = numbersOf('marker-outside', 'x');
  expect(numbersOf('marker-inside', 'cx').filter((x) => x > square)).toHaveLength(3);
  // Buckets 0 and 1 share one area. Bucket 3 stands alone and still spans two x positions, or its
  // band would have no width.
  expect(verticesOf('band-area').map((area) => new Set(area.map(({ x }) => x)).size)).toEqual([
    2, 2,
  ]);
  expect(marks('band-connector')).toEqual([]);
});

it('RangeBarChart draws whole pairs only, their spread where there is one, and both means', () => {
  const fields = [
    { min: 120, max: 140, secondaryMin: 88, secondaryMax: 88 },
    { secondaryValue: null },
  ];
  render(
    <RangeBarChart
      {...chartOf([128, 132], fields, { periodMean: 130 })}
      secondaryPeriodMean={88}
      valueLabels
    />,
  );
  const names = ['range-bar', 'range-tick-primary', 'range-tick-secondary', 'mean-pair-line'];
  // The second bucket lacks its lower half and draws no bar. In the first, 120 to 140 gives a tick
  // and 88 to 88 gives none.
  expect(names.map((name) => marks(name).length)).toEqual([1, 1, 0, 2]);
  expect(textsOf('value-label')).toEqual(['128', '88']);
});

// 4.5 is rounded up to step 5, and steps without a word print as numbers. 5000 would take 5000
// steps, over the limit of 24, so none are prescribed to the frame.
it.each([
  [[2], 'none some much'],
  [[4.5], 'none some much 4 5'],
  [[5000], 'none 1000 2000 3000 4000 5000'],
])('ScaleDotChart labels its steps, and numbers those beyond the scale: %j', (values, labels) => {
  const axisWords = { 1: 'none', 2: 'some', 3: 'much' };
  render(<ScaleDotChart {...chartOf(values)} scaleMin={1} scaleMax={3} axisWords={axisWords} />);
  expect(textsOf('y-label').join(' ')).toBe(labels);
});

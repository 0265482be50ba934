/*
 * Renders the general charts and checks the text, geometry and accessible values they produce.
 * Marks are found by their data-mark names through shared helpers, so renaming one in a component
 * breaks the tests here. Expected coordinates are written out as numbers and depend on the default
 * sizes and paddings of the components. Pointer tests go through hover, while keyboard tests
 * change the range input that lies over the drawing.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeAll, describe, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { attributesOf, marks, textsOf, verticesOf } from '@/test/chart-marks';
import { BarChart } from './bar-chart';
import { DonutChart } from './donut-chart';
import { FunnelChart } from './funnel-chart';
import { MiniLineChart } from './mini-line-chart';
import { RadarChart } from './radar-chart';
import { RetentionHeatmap } from './retention-heatmap';
import { ScatterPlot } from './scatter-plot';

// The notices are compared with their English wording, so the language has to be set before the
// first render.
beforeAll(() => showLanguage('en'));

/** All of one name, as two clients may be. */
const items = (...values: number[]) =>
  values.map((value) => ({ label: 'Kim', value, color: 'red' }));
/**
 * Labels count up as M0, M1 and so on, which lets a tooltip text show which slot was hit. A null
 * makes a gap.
 */
const slots = (...values: (number | null)[]) =>
  values.map((value, n) => ({ label: `M${n}`, value }));

/**
 * Yields the tooltip text, or undefined when no tooltip is open. Client coordinates equal
 * positions in the drawing as long as the layer's rectangle starts at 0, 0, as in a test DOM
 * without layout.
 */
function hover(clientX: number, clientY = 0) {
  fireEvent.pointerMove(marks('hover-layer')[0] ?? document.body, { clientX, clientY });
  return screen.queryByRole('tooltip')?.textContent;
}

// The index in the title tells apart the cases that share a notice. The donut case passes a centre
// label to prove that it disappears, and the line case has three slots but just one value.
it.each([
  ['No data', () => <BarChart items={[]} />],
  ['No data', () => <DonutChart segments={items(0, -3)} centerLabel="0" />],
  ['', () => <FunnelChart stages={[]} />],
  ['Need 3+ axes', () => <RadarChart axes={items(1, 2)} />],
  ['No cohort data', () => <RetentionHeatmap cohorts={{}} />],
  [
    'Not enough data',
    () => <MiniLineChart label="Volume" points={slots(10, null, null)} showYLabels />,
  ],
  ['No data', () => <ScatterPlot points={[]} xLabel="x" yLabel="y" />],
])('says "%s" and no more with nothing to draw (%#)', (notice, Chart) => {
  expect(render(<Chart />).container.textContent).toBe(notice);
});

describe('BarChart', () => {
  it('scales to the items it draws, and keeps namesakes apart when the list changes', () => {
    // Rerendering with equal labels exercises the keys: with duplicates, React could repeat or
    // drop children when the list shrinks from three to two.
    const { rerender } = render(<BarChart items={items(3, 2, 1)} />);
    rerender(<BarChart items={items(617.28, 1234.56, 9999)} maxItems={2} unit="%" />);
    // Figures use a decimal comma and a dot for thousands even though the interface language is
    // English.
    expect(textsOf('bar')).toEqual(['Kim617,3%', 'Kim1.234,6%']);
    // 617.28 is half of 1234.56. Had the cut-off 9999 set the scale, the first bar would be about
    // 6%.
    expect(marks('bar-fill').map(({ style }) => style.width)).toEqual(['50%', '100%']);
  });

  it('leaves a stub for an upright zero', () => {
    // Two zeros test the scale's floor as well as the stub, and maxItems 0 has to keep both items.
    render(<BarChart items={items(0, 0)} direction="vertical" maxItems={0} />);
    expect(marks('bar-fill').map(({ style }) => style.height)).toEqual(['4%', '4%']);
  });
});

// The default size gives a circumference of 289.03. Two equal values take 144.51 each, 2 of it
// gap; a lone positive value fills the ring; and 3 beside 1000 is widened to 1.00, while its
// offset still follows the true length of its neighbour.
it.each([
  [
    [5, 5],
    ['142.51 146.51', '142.51 146.51'],
    ['0.00', '-144.51'],
  ],
  [[5, 0, -5], ['289.03 0.00'], ['0.00']],
  [
    [1000, 3],
    ['286.16 2.86', '1.00 288.03'],
    ['0.00', '-288.16'],
  ],
])('DonutChart shares its ring among the positive of %j', (values, dashes, offsets) => {
  render(<DonutChart segments={items(...values)} />);
  expect(attributesOf('donut-segment', 'stroke-dasharray')).toEqual(dashes);
  expect(attributesOf('donut-segment', 'stroke-dashoffset')).toEqual(offsets);
  // The legend has to list the drawn segments and no others.
  expect(screen.getAllByRole('listitem')).toHaveLength(dashes.length);
});

// A 0 at the end still receives a rate of 0%, but a 0 at the start has none to pass on. Neither
// gets a shape.
it.each([
  [[100, 50, 0], ['50%', '0%'], 2],
  [[0, 5], [], 1],
])(
  'FunnelChart converts and shapes only the stages of %j that hold somebody',
  (values, rates, shapes) => {
    render(<FunnelChart stages={items(...values)} />);
    expect(textsOf('funnel-conversion')).toEqual(rates);
    expect(marks('funnel-shape')).toHaveLength(shapes);
  },
);

it('RadarChart starts at the top, goes clockwise, holds its scale and makes room for labels', () => {
  // Around the centre at 100,100, the value 150 is held at the full radius of 72, 50 reaches 36 to
  // the right, -10 stays in the centre and 100 reaches 72 to the left.
  const axes = [150, 50, -10, 100].map((value) => ({ label: 'Ten digits', value }));
  const { container } = render(<RadarChart axes={axes} />);
  expect(attributesOf('radar-shape', 'points')).toEqual([
    '100.0,28.0 136.0,100.0 100.0,100.0 28.0,100.0',
  ]);
  // The long labels widen the box by 54 on both sides: 200 + 2 × 54 = 308.
  expect(container.firstChild).toHaveAttribute('viewBox', '-54 0 308 200');
});

it('RetentionHeatmap puts each rate under its month, and greys a small cohort', () => {
  const cell = (monthsSinceStart: number, clientsRemaining: number, clientsTotal: number) => ({
    monthsSinceStart,
    clientsRemaining,
    clientsTotal,
    retentionRate: clientsRemaining / clientsTotal,
  });
  // The first cohort skips month 1, which must leave an empty cell instead of moving 75% to the
  // left. The second has 4 clients, fewer than the minimum of 5.
  const cohorts = { '2026-03': [cell(0, 20, 20), cell(2, 15, 20)], '2026-04': [cell(0, 4, 4)] };
  render(<RetentionHeatmap cohorts={cohorts} minimumClients={5} smallCohortLabel="small" />);
  expect(screen.getAllByRole('cell').map((each) => each.textContent)).toEqual([
    '100%',
    '',
    '75%',
    '100%',
    '',
    '',
  ]);
  // Index 1 is month 2, since the empty cell carries no such mark.
  expect(attributesOf('retention', 'title')[1]).toBe('2026-03 M2: 75% (15/20)');
  expect(attributesOf('retention-small', 'title')).toEqual(['2026-04 M0: 100% (4/4) / small']);
});

describe('MiniLineChart', () => {
  // A function, because the lines can be read only after a render.
  const xs = () => verticesOf('line').map((line) => line.map(({ x }) => x));
  const series = [
    { label: 'May', color: 'red', points: slots(9, 8) },
    { label: 'March', color: 'blue', points: slots(9, null, 7) },
  ];

  it('breaks line and area at a gap, which keeps its slot; a lone value is a dot', () => {
    // Nine slots lie 74 apart from x = 4. The runs cover slots 0 to 1 and 3 to 4, where the 0
    // counts as a value, and slot 6 alone becomes the dot at 4 + 6 × 74 = 448. The trailing nulls
    // still take up width.
    render(
      <MiniLineChart
        label="Volume"
        points={slots(10, 20, null, 40, 0, null, 5, null, null)}
        fill
      />,
    );
    expect(xs()).toEqual([
      [4, 78],
      [226, 300],
    ]);
    expect(marks('line-area')).toHaveLength(2);
    expect(attributesOf('line-dot', 'cx')).toEqual(['448']);
  });

  it('puts all series on the slots of the longest, and reads them out under the pointer', () => {
    render(<MiniLineChart label="Volume" series={series} />);
    // Three slots lie 296 apart. May is a line over the first two; March has a gap between its
    // values and leaves two dots, so it adds no line.
    expect(xs()).toEqual([[4, 300]]);
    // Position 280 is nearest to slot 1 at 300, and 590 to slot 2 at 596. A gap reads as a dash,
    // whereas May, which has no third point, is absent.
    expect([hover(280), hover(590)]).toEqual(['M1May8March—', 'M2March7']);
    fireEvent.pointerLeave(marks('hover-layer')[0] ?? document.body);
    expect(screen.queryByRole('tooltip')).toBeNull();
  });

  it('reads each slot out to who walks through them by keys, from the last one on', () => {
    render(<MiniLineChart label="Retention" series={series} />);
    const chart = screen.getByRole('slider', { name: 'Retention' });
    // Focus and blur are called on the element itself, so act is needed to flush the state updates
    // they cause.
    act(() => chart.focus());
    expect(chart).toHaveAttribute('aria-valuetext', 'M2: March 7');
    expect(screen.getByRole('tooltip')).toHaveTextContent('M2March7');
    fireEvent.change(chart, { target: { value: '1' } });
    expect(chart).toHaveAttribute('aria-valuetext', 'M1: May 8, March —');
    expect(screen.getByRole('tooltip')).toHaveTextContent('M1May8March—');
    act(() => chart.blur());
    expect(screen.queryByRole('tooltip')).toBeNull();
  });

  it('stretches its scale to the reference line', () => {
    // The values end at 20, so an upper label of 60 can come only from the reference line.
    render(<MiniLineChart label="Volume" points={slots(10, 20)} referenceLine={60} showYLabels />);
    expect(textsOf('y-label')).toEqual(['0', '60']);
  });
});

it('ScatterPlot names the dot under pointer or keys without laying the others out again', () => {
  const formatY = vi.fn((value: number) => `${value} pts`);
  const points = [10, 50].map((x) => ({ id: String(x), label: `Client ${x}`, x, y: x / 100 }));
  const { container } = render(
    <ScatterPlot points={points} xLabel="X" yLabel="Y" formatY={formatY} />,
  );
  // The dots share one path, and the start of its first subpath serves as the position of the
  // first client.
  const dots = container.querySelector('[data-mark="scatter-dots"] path')?.getAttribute('d');
  const [, x, y] = dots?.match(/^M(\d+) (\d+)/) ?? [];
  // Drops the calls made by the first render, so that the check below sees just those caused by
  // hovering. A call with 0.5 would mean that the other dot was formatted again.
  formatY.mockClear();
  expect(hover(Number(x) + 3, Number(y))).toBe('Client 10X10Y0.1 pts');
  expect(new Set(formatY.mock.calls.flat())).toEqual(new Set([0.1]));
  // Far from both dots, so the tooltip has to close.
  expect(hover(300, 100)).toBeUndefined();
  const keys = screen.getByRole('slider', { name: 'Y / X' });
  // With nothing hovered, the keys stand on the last point.
  expect(keys).toHaveAttribute('aria-valuetext', 'Client 50: X 50, Y 0.5 pts');
  fireEvent.change(keys, { target: { value: '0' } });
  expect(keys).toHaveAttribute('aria-valuetext', 'Client 10: X 10, Y 0.1 pts');
});

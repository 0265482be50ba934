/*
 * Checks how figures are displayed: in table cells, as the points of a sparkline, and as changes
 * against an earlier value. Most cases are rows of input and exact output, so a change in
 * rounding, scaling or thresholds shows up as a different string. The flatness rule is tested on
 * its own, apart from the components that show changes.
 */
import { deltaIsFlat } from '@shared/analytics/trend';
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { DeltaChip, DeltaIndicator } from './delta';
import { Sparkline } from './sparkline';
import { type StatColumn, StatTable } from './stat-table';

interface Meal {
  id: string;
  name: string | null;
  items?: number;
}

const columns: StatColumn<Meal>[] = [
  { id: 'name', header: 'Meal', cell: ({ name }) => name },
  { id: 'items', header: 'Items', align: 'right', cell: ({ items }) => items },
];
const table = (rows: readonly Meal[]) => (
  <StatTable columns={columns} rows={rows} rowKey={({ id }) => id} empty="No meals" />
);

it('shows zeros as they are, thousands with their mark, gaps as dashes, and a sentence for no rows', () => {
  // Two columns give two cells a row. The zero stays a zero, while an empty string, null and the
  // missing `items` of the last two rows make the four dashes.
  const lunch = { id: 'l', name: 'Lunch', items: 0 };
  const { rerender } = render(table([lunch, { id: 'x', name: '' }, { id: 'y', name: null }]));
  expect(screen.getAllByRole('cell').map((cell) => cell.textContent)).toEqual([
    'Lunch',
    '0',
    ...['—', '—', '—', '—'],
  ]);

  const row = screen.getByRole('row', { name: 'Lunch 0' });
  // Lunch moves from first to second place and must keep its DOM element, which holds only if rows
  // are keyed by `rowKey` and not by position.
  rerender(table([{ id: 'b', name: 'Breakfast', items: 1208 }, lunch]));
  expect(screen.getByRole('row', { name: 'Breakfast 1.208' })).toBeVisible();
  expect(screen.getByRole('row', { name: 'Lunch 0' })).toBe(row);

  rerender(table([]));
  expect(screen.queryByRole('table')).toBeNull();
  expect(screen.getByText('No meals')).toBeVisible();
});

/**
 * Returns the points of each drawn line, one string for each unbroken run of values.
 */
const lines = (values: (number | null)[], bounds = {}) => {
  const { container, unmount } = render(
    <Sparkline values={values} width={60} height={13} {...bounds} />,
  );
  const points = [...container.querySelectorAll('polyline')].map((line) =>
    line.getAttribute('points'),
  );
  unmount();
  return points;
};

// At height 13 the lowest value lies at 11.5 and the highest at 1.5, so 5 between 0 and 10 gives
// 6.5. Seven values across 60 are 10 apart; null and NaN end a line but keep their place. A lone
// value repeats its point, equal values run through the middle, and values beyond fixed bounds are
// clamped to them.
it.each([
  { series: 'a rise', values: [0, 5, 10], points: ['0,11.5 30,6.5 60,1.5'] },
  {
    series: 'gaps',
    values: [0, 5, null, 10, Number.NaN, 0, 5],
    points: ['0,11.5 10,6.5', '30,1.5 30,1.5', '50,11.5 60,6.5'],
  },
  { series: 'one value', values: [7], points: ['0,6.5 0,6.5'] },
  { series: 'equal values', values: [7, 7], points: ['0,6.5 60,6.5'] },
  {
    series: 'values beyond fixed bounds',
    values: [-50, 150],
    bounds: { min: 0, max: 100 },
    points: ['0,11.5 60,1.5'],
  },
  { series: 'thirds', values: [0, 1, 2, 3], points: ['0,11.5 20,8.17 40,4.83 60,1.5'] },
  { series: 'nothing', values: [null, null], points: [] },
])('draws $series', ({ values, bounds, points }) => {
  expect(lines(values, bounds)).toEqual(points);
});

// The change is judged relative to the previous value: 0.5 on 100 is flat, yet 0.1 on 10 is not,
// being a full 1%. Against 0, any of the changes tried counts.
it.each([
  [0, 0, true],
  [0.001, 0, false],
  [101, 100, false],
  [99, 100, false],
  [9.9, 10, false],
  [100.5, 100, true],
  [-100.5, -100, true],
  [-102, -100, false],
])('tells whether %d against %d is flat: %s', (current, previous, isFlat) => {
  expect(deltaIsFlat(current, previous)).toBe(isFlat);
});

// The percentage is taken of the previous value's size, so -110 against -100 is a fall of 10% and
// not a rise. From 0 there is no percentage, so words replace it.
it.each([
  [108, 100, 'arrow-up', '8%'],
  [-110, -100, 'arrow-down', '10%'],
  [100, 100, 'arrow-right', '0%'],
  [5, 0, 'arrow-up', 'von 0'],
])('marks %d against %d', (current, previous, arrow, text) => {
  const { container } = render(<DeltaIndicator current={current} previous={previous} />);
  expect(container).toHaveTextContent(text);
  expect(container.querySelector(`.icon-${arrow}`)).not.toBeNull();
});

const kilos = (value: number) => `${value.toFixed(1)} kg`;

it.each([
  { delta: 1.5, better: 'up', text: '+1.5 kg', tone: 'success' },
  { delta: 1.5, better: 'down', text: '+1.5 kg', tone: 'danger' },
  { delta: -1.5, better: 'down', text: '−1.5 kg', tone: 'success' },
  { delta: -1.5, better: 'none', text: '−1.5 kg', tone: 'muted' },
  { delta: -0.01, better: 'up', text: '0.0 kg', tone: 'muted' },
] as const)('tones $delta by what is better: $better', ({ delta, better, text, tone }) => {
  const value = { baseline: 'present', delta } as const;
  render(<DeltaChip value={value} better={better} emptyLabel="no baseline" format={kilos} />);
  expect(screen.getByText(text).className).toContain(tone);
});

it('says that there is nothing to compare with', () => {
  const { container } = render(
    <DeltaChip value={{ baseline: 'none', delta: 80 }} emptyLabel="no baseline" />,
  );
  expect(container.textContent).toBe('no baseline');
});

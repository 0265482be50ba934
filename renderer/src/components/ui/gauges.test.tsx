/*
 * Checks the gauges that set a value against a target: two rings and a bar. Rings are read through
 * the dash pattern of their circles, the bar through the widths of its parts, and all of them
 * through their accessible name. The cases centre on the edges, where a value is missing, zero or
 * beyond the target and drawing and text part ways.
 */
import { render, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { BandBar } from './band-bar';
import { DayGauge } from './day-gauge';
import { adherenceTone, PercentGauge } from './percent-gauge';

/**
 * One entry for each circle in document order. The full ring behind has no dash pattern and gives
 * null; a second entry is the arc.
 */
const dashes = (container: HTMLElement) =>
  [...container.querySelectorAll('circle')].map((circle) =>
    circle.getAttribute('stroke-dasharray'),
  );

it('grades an adherence at 80 and 50, and nothing scheduled not at all', () => {
  // Both limits belong to the better grade: 80 is still a success and 50 still a warning.
  expect([80, 79, 50, 49, null].map(adherenceTone)).toEqual([
    'text-success-ink',
    'text-warning-ink',
    'text-warning-ink',
    'text-danger-ink',
    'text-foreground-subtle',
  ]);
});

// The full arc is 99.9 long, so 50% draws 49.95. At 120% the text tells the real figure while the
// arc stops at one lap. Null draws no arc at all, unlike 0, which draws one of length 0.
it.each([
  { pct: 50, arcs: [null, '49.95 99.9'], text: '50%', name: 'Doses: 50%', line: '4 of 13' },
  { pct: 0, arcs: [null, '0 99.9'], text: '0%', name: 'Doses: 0%', line: '4 of 13' },
  { pct: 120, arcs: [null, '99.9 99.9'], text: '120%', name: 'Doses: 120%', line: '4 of 13' },
  { pct: null, arcs: [null], text: '—', name: 'Doses: none planned', line: 'none planned' },
])('draws an adherence of $pct', ({ pct, arcs, text, name, line }) => {
  const { container } = render(
    <PercentGauge pct={pct} label="Doses" detail="4 of 13" emptyDetail="none planned" />,
  );
  expect(screen.getByRole('img', { name })).toHaveTextContent(text);
  expect(screen.getByTitle(line)).toBeVisible();
  expect(dashes(container)).toEqual(arcs);
});

// The centre holds number and label with nothing between, hence "500left" for 2000 less 1500. A
// surplus of 0.3 rounds to nothing and so counts as met, not as over. A target of 0 is treated
// like none, and NaN like a value that was not logged. Cases without `laps` expect no arc.
it.each([
  {
    day: 'under',
    value: 1500,
    target: 2000,
    centre: '500left',
    numbers: '1500 / 2000 kcal',
    laps: 0.75,
  },
  {
    day: 'exactly met',
    value: 2000,
    target: 2000,
    centre: '0left',
    numbers: '2000 / 2000 kcal',
    laps: 1,
  },
  {
    day: 'met but for a fraction',
    value: 2000.3,
    target: 2000,
    centre: '0left',
    numbers: '2000 / 2000 kcal',
    laps: 1,
  },
  {
    day: 'over',
    value: 2800,
    target: 2000,
    centre: '+800over',
    numbers: '2800 / 2000 kcal',
    laps: 1,
  },
  { day: 'not logged', value: null, target: 2000, centre: '—left', numbers: '— / 2000 kcal' },
  { day: 'logged as 0', value: 0, target: 2000, centre: '2000left', numbers: '0 / 2000 kcal' },
  { day: 'without plan', value: 1500, target: null, centre: '1500logged', numbers: '1500 kcal' },
  { day: 'with target 0', value: 1500, target: 0, centre: '1500logged', numbers: '1500 kcal' },
  { day: 'empty', value: Number.NaN, target: null, centre: '—logged', numbers: '— kcal' },
])('shows a day $day', ({ value, target, centre, numbers, laps }) => {
  const { container } = render(
    <DayGauge
      value={value}
      target={target}
      unit="kcal"
      remainingLabel="left"
      overLabel="over"
      noTargetLabel="logged"
      format={(kcal) => String(Math.round(kcal))}
      size={44}
    />,
  );
  expect(screen.getByRole('img', { name: numbers })).toHaveTextContent(centre);
  expect(container.querySelector('p')).toHaveTextContent(numbers);
  // The circumference at radius 21, the one expected for a size of 44; 1500 of 2000 then draws
  // 0.75 of it.
  const lap = 2 * Math.PI * 21;
  expect(dashes(container)).toEqual(laps ? [null, `${laps * lap} ${lap}`] : [null]);
});

/**
 * Widths are percentages of the track; a part without a width of its own counts as 0.
 */
const widths = (track: HTMLElement) =>
  [...track.children].map((part) => Number.parseFloat((part as HTMLElement).style.width || '0'));

// The track ends at one and a half times the target: 103 of 150 fills 68.667%, and 500 is cut off
// at 100%. The caret shows that a value lies outside the band, which still includes 103 but no
// longer 104.
it.each([
  { value: 103, target: 100, numbers: '103 / 100g', percent: '103%', filled: 68.667 },
  { value: 104, target: 100, numbers: '104 / 100g', percent: '104%', filled: 69.333, caret: 'up' },
  { value: 500, target: 100, numbers: '500 / 100g', percent: '500%', filled: 100, caret: 'up' },
  { value: 0, target: 100, numbers: '0 / 100g', percent: '0%', filled: 0, caret: 'down' },
  { value: null, target: 100, numbers: '— / 100g', percent: '—' },
  { value: 38, target: null, numbers: '38g', percent: '—' },
])(
  'sets $value against a target of $target',
  ({ value, target, numbers, percent, filled, caret }) => {
    const { container } = render(
      <BandBar
        label="Protein"
        value={value}
        target={target}
        unit="g"
        format={String}
        bandLabel="on target"
      />,
    );
    expect(container).toHaveTextContent(`Protein${numbers}${percent}`);
    const track = screen.getByRole('img', { name: `Protein: ${percent}` });
    expect(track.querySelectorAll('[title="on target"]')).toHaveLength(target ? 1 : 0);
    if (filled !== undefined) expect(widths(track)[0]).toBeCloseTo(filled, 2);
    // A target brings two parts, and the filled one joins them, in first place, only when there is
    // a value too. Without a target the track stays empty even at a value of 38.
    expect(track.children).toHaveLength((target ? 2 : 0) + (filled === undefined ? 0 : 1));
    expect(container.querySelectorAll('.icon')).toHaveLength(caret ? 1 : 0);
    // Without a caret the class name ends in "undefined" and matches nothing, which is the
    // expected count of 0.
    expect(container.querySelectorAll(`.icon-caret-${caret}`)).toHaveLength(caret ? 1 : 0);
  },
);

/*
 * Renders the three sleep charts and checks the marks they draw, found by their data-mark names,
 * as well as texts and callbacks. The expected numbers are positions worked out from the minutes
 * of the sample nights, so a change to paddings, bar widths or scales shows up here.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { attributesOf, marks, numbersOf, textsOf } from '@/test/chart-marks';
import { Hypnogram } from './hypnogram';
import { NightMiniChart } from './night-mini-chart';
import { SLEEP_STAGES } from './sleep-stages';
import { StackedNightChart, type StackedNightChartProps } from './stacked-night-chart';

/**
 * 400 minutes in all. The null stands for a stage that gets no layer.
 */
const MINUTES = { deep: 80, light: 240, rem: 80, awake: null };
/**
 * The second night has nothing to draw and is dropped, while the third has only its time in bed.
 */
const NIGHTS = [
  { x: '2026-09-07', minutes: MINUTES, inBed: 480 },
  { x: '2026-09-08', minutes: {}, inBed: null },
  { x: '2026-09-09', minutes: {}, inBed: 240 },
];

const draw = (props: Partial<StackedNightChartProps>) =>
  render(
    <StackedNightChart
      nights={NIGHTS}
      labelAt={() => null}
      formatValue={String}
      ariaLabel="Sleep"
      {...props}
    />,
  );

it('stacks the stages from the bottom within the time in bed, and dims all but the lit one', () => {
  draw({ highlightStage: 'deep' });
  // Reads in stack order, so the values come as deep, light, rem.
  const ofStages = (name: string) =>
    SLEEP_STAGES.flatMap((stage) => attributesOf(`stage-${stage}`, name));
  // 480 minutes are 180 units high, so a minute is 0.375. From the baseline at 200 the tops lie at
  // 200 - 30, then 90 and another 30 higher.
  expect(ofStages('y').map((y) => Math.round(Number(y)))).toEqual([170, 80, 50]);
  expect(ofStages('opacity')).toEqual([null, '0.35', '0.35']);
  expect(numbersOf('in-bed-frame', 'height')).toEqual([180, 90]);
});

it("drops the stages in plain mode, where unknown sleep isn't drawn as a zero bar", () => {
  draw({ mode: 'plain' });
  // 400 * 0.375 = 150. The third night has no sleep total and so no bar.
  expect(numbersOf('night-bar', 'height')).toEqual([150]);
  expect(marks('stage-deep')).toEqual([]);
});

it('selects a night by click and by key, under its own index', async () => {
  const onSelectNight = vi.fn();
  draw({ onSelectNight, onScrub: () => {} });
  await userEvent.click(screen.getByRole('button', { name: '09.09.2026' }));
  // Going back from the third night lands on the first, since the second isn't drawn. The calls
  // show the indices of the full list, not those of the drawn nights.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Enter}');
  expect(onSelectNight.mock.calls).toEqual([[2], [0]]);
});

it('sets each phase against its range, or counts the nights that the range still needs', () => {
  draw({
    phases: [
      { stage: 'deep', label: 'Deep', value: 50, sharePct: 16.7, lower: 15, upper: 40 },
      {
        stage: 'rem',
        label: 'REM',
        value: null,
        sharePct: null,
        lower: null,
        upper: null,
        counterLabel: '4 more',
      },
    ],
  });
  expect(marks('phase-hatch').map(({ style }) => [style.left, style.width])).toEqual([
    ['30%', '50%'],
  ]);
  expect(marks('phase-marker').map(({ style }) => style.left)).toEqual(['100%']);
  expect(screen.getAllByRole('listitem').map((row) => row.textContent)).toEqual([
    'Deep5017%',
    'REM4 more—',
  ]);
});

it('keeps the slot of an unrecorded night in the miniature, and invents no stages', () => {
  // The 999 must not count, because that night has stages.
  const bars = [
    { label: 'Mo', minutes: MINUTES, unstagedMinutes: 999 },
    { label: 'Tu', minutes: {} },
    { label: 'We', minutes: {}, unstagedMinutes: 200 },
  ];
  const { container } = render(<NightMiniChart bars={bars} meanMinutes={300} ariaLabel="Nights" />);
  // Three stages of the first night and one neutral bar of the third.
  expect(container.querySelectorAll('rect')).toHaveLength(4);
  // The third centre is 70, less half a bar of 11; 200 of 400 minutes take half of 54 units.
  expect(['x', 'height'].flatMap((name) => numbersOf('night-unstaged', name))).toEqual([59, 27]);
  expect(numbersOf('night-mean', 'y1')).toEqual([19.5]);
  expect(container.textContent).toBe('MoTuWe');
});

it('draws the stages that a night had over its full hours, and nothing without any', () => {
  // Built in local time like the hour dots, so the result doesn't depend on the time zone of the
  // machine.
  const startMs = new Date(2026, 8, 7, 22, 30).getTime();
  const after = (minutes: number) => startMs + minutes * 60_000;
  const night = {
    startMs,
    endMs: after(150),
    formatClock: (ms: number) => new Date(ms).toTimeString().slice(0, 5),
    stageLabel: String,
    ariaLabel: 'Night',
  };
  const segments = [
    { stage: 'light', fromMs: startMs, toMs: after(60) },
    { stage: 'deep', fromMs: after(60), toMs: after(150) },
  ] as const;
  const { container, rerender } = render(<Hypnogram {...night} segments={segments} />);
  expect(SLEEP_STAGES.filter((stage) => marks(`hypnogram-${stage}`).length > 0)).toEqual([
    'deep',
    'light',
  ]);
  expect(textsOf('y-label')).toEqual(['awake', 'rem', 'light', 'deep']);
  expect(container).toHaveTextContent(/22:30.*01:00/);
  // At 23:00 and 00:00; the end at 01:00 gets none.
  expect(marks('hour-dot')).toHaveLength(2);

  rerender(<Hypnogram {...night} segments={[]} />);
  expect(container).toBeEmptyDOMElement();
});

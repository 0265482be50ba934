/*
 * Checks the comparison windows first, then the figures, and at last both together on a map of
 * daily values. The current day is passed in as fixed text, so the results don't depend on the
 * clock. The expected windows leave out the year and list start, end, previous start and previous
 * end.
 */
import { expect, it } from 'vitest';
import {
  absoluteComparison,
  metricPeriodComparison,
  percentageComparison,
  sumComparison,
} from './comparison';
import { resolveComparisonWindow } from './comparison-window';

/** A Friday. */
const today = '2026-08-07';
/**
 * Two phases end on 06-30, and the one with the later start is expected as the one before
 * `running`. The template lies closer to `running` but is passed over.
 */
const phases = [
  { id: 'long', start_date: '2026-05-01', end_date: '2026-06-30' },
  { id: 'short', start_date: '2026-06-20', end_date: '2026-06-30' },
  { id: 'template', start_date: '2026-07-01', end_date: '2026-07-05', is_template: true },
  { id: 'running', start_date: '2026-07-10', end_date: '2026-12-31' },
];

// Two dates instead of four mean that no previous window is expected. A start after the end, as in
// 08-10 08-07, is an empty window.
it.each([
  [{ type: 'rolling', days: 7.9 }, '08-01 08-07 07-25 07-31'],
  [{ type: 'rolling', days: 0 }, '08-07 08-07 08-06 08-06'],
  [{ type: 'iso_week' }, '08-03 08-07 07-27 07-31'],
  [{ type: 'iso_week', offset: 1 }, '07-27 08-02 07-20 07-26'],
  [{ type: 'custom', from: '2026-08-05', to: '2026-09-01' }, '08-05 08-07 08-02 08-04'],
  [{ type: 'custom', from: '2026-08-10', to: '2026-09-01' }, '08-10 08-07'],
  [{ type: 'phase', phaseId: 'running' }, '07-10 08-07 06-20 06-30'],
  [{ type: 'phase', phaseId: 'long' }, '05-01 06-30'],
  [{ type: 'phase', phaseId: 'template' }, '08-07 08-06'],
] as const)('the windows of %j', (period, days) => {
  // Missing days drop out of the joined text, which is how a row with two dates can match.
  const { start, end, prevStart, prevEnd } = resolveComparisonWindow(period, today, phases);
  expect([start, end, prevStart, prevEnd].flatMap((day) => day?.slice(5) ?? []).join(' ')).toBe(
    days,
  );
});

// Only the fields named in a row are checked. For the unequal windows, 12 / 28 and 6 / 14 are both
// 0.429 a day, so the sum doubles while the daily rate stands still.
it.each([
  ['a previous zero', absoluteComparison(5, 0), { delta: 5, pctChange: null, baseline: 'present' }],
  ['a negative previous value', absoluteComparison(-5, -10), { delta: 5, pctChange: 50 }],
  ['no current value', absoluteComparison(null, 3), { previous: null, baseline: 'none' }],
  ['percentages', percentageComparison(80, 60), { delta: 20, pctChange: null, unit: 'pp' }],
  [
    'sums of unequal windows',
    sumComparison(12, 6, 28, 14),
    { delta: 6, perDay: 0.429, perDayDelta: 0 },
  ],
  ['sums without days', sumComparison(12, 6, 28, 0), { prevPerDay: null, perDayDelta: null }],
])('compares %s', (_, actual, expected) => expect(actual).toMatchObject(expected));

// Two of seven days have values, so the mean is (80 + 82) / 2 = 81. The 0 on 07-31 counts as a
// value of the previous window.
it('takes the mean of a metric over the days that have a value', () => {
  const daily = new Map(Object.entries({ '2026-07-31': 0, '2026-08-01': 80, '2026-08-07': 82 }));
  const window = resolveComparisonWindow({ type: 'rolling', days: 7 }, today);
  expect(metricPeriodComparison(daily, window, 'kg')).toMatchObject({
    value: { current: 81, previous: 0 },
    daysWithData: 2,
    prevDaysWithData: 1,
  });
});

/*
 * Checks the goal arithmetic against tables of worked figures. The first group passes raw values
 * to the progress functions, the second overrides single columns of one stored goal, and the third
 * feeds dated points to the trend line. All dates are passed in, so no result depends on the day
 * of the run.
 */
import { describe, expect, it } from 'vitest';
import { dayTargetFor } from './day-target';
import { goalPeriodComparison, isOnPace } from './pace';
import {
  calcProgressPercent,
  goalProximity,
  goalTimeProgress,
  milestonePosition,
  milestoneReached,
  parseLinkedKeys,
  proximityOf,
  wholePercent,
} from './progress';

describe('progress', () => {
  // Columns are start, current, target, percent and the proximity fields that matter. Falling from
  // 5 to 3 on the way to 15 gives -2 / 10 = -0.2, which the percent floors at 0. A step of 0.01
  // exceeds the tolerance of 0.006, so 0.29 has not reached 0.28.
  it.each([
    [5, 10, 15, 50, { fraction: 0.5, direction: 'increase' }],
    ['90', ' 86 ', '80', 40, { fraction: 0.4, direction: 'decrease' }],
    [5, 20, 15, 150, { fraction: 1, overshoot: true, reached: true }],
    [5, 3, 15, 0, { fraction: 0, rawFraction: -0.2, regressed: true }],
    [80, 85, 80, 0, { hasRange: false, reached: false }],
    [80, 80, 80, 100, { hasRange: false, reached: true }],
    [0, 0, 0, 0, { defaultBaseline: true, reached: false }],
    [5, 0, 0, 100, { reached: true, direction: 'decrease' }],
    [null, 88, 80, 0, { baseline: 88, rawFraction: 0, direction: 'decrease' }],
    // 315 lb, and the same as kept with two decimals.
    [142, 142.88, 142.88159655, expect.closeTo(99.82), { reached: true }],
    [0.29, 0.29, 0.28, 0, { direction: 'decrease', reached: false }],
    [90, '86 kg', 80, 0, { baseline: 90, hasRange: false }],
    [90, ' ', 80, 0, { hasRange: false }],
  ])('from %j over %j to %j is %i %%', (start, current, target, percent, proximity) => {
    expect(goalProximity(start, current, target)).toMatchObject(proximity);
    // `toEqual` accepts the `closeTo` matcher in the table, which `toBe` would compare by
    // identity.
    expect(calcProgressPercent(start, current, target)).toEqual(percent);
  });

  // Position and reached are independent: 90 is passed but sits at 0 %, and 79 would sit at 110 %,
  // so neither has a place on the bar.
  it.each([
    [90, null, true],
    ['85', 50, true],
    [80, 100, false],
    [79, null, false],
    ['soon', null, false],
  ])('the milestone %j of a goal at 85, from 90 to 80', (milestone, position, reached) => {
    expect(milestonePosition(goalProximity(90, 85, 80), 80, milestone)).toBe(position);
    expect(milestoneReached('decrease', 85, milestone)).toBe(reached);
  });

  // In the second row 22 days have passed, but the elapsed days stop at the total of 20. In the
  // third the goal starts after its deadline, so the window is empty and being overdue alone makes
  // the fraction 1.
  it.each([
    ['2026-03-20T23:00:00Z', '2026-03-30', { totalDays: 20, fraction: 0.5, remainingDays: 10 }],
    ['2026-03-20', '2026-04-11', { elapsedDays: 20, remainingDays: -2, overdue: true }],
    ['2026-04-20', '2026-04-20', { hasWindow: false, fraction: 1, overdue: true }],
    [null, '2026-04-09', { hasWindow: false, fraction: 0, remainingDays: 0, overdue: false }],
  ])('the time from %s to 9 April, on %s', (start, now, progress) =>
    expect(goalTimeProgress({ start, deadline: '2026-04-09', now })).toMatchObject(progress),
  );

  // Only empty strings and non-strings are dropped from a list, so a blank key survives. Valid
  // JSON that is no list gives no keys.
  it.each([
    ['["a",""," ",3]', ['a', ' ']],
    [' body_weight ', ['body_weight']],
    ['"quoted"', []],
    ['', []],
  ])('the linked keys %j', (raw, keys) => expect(parseLinkedKeys(raw)).toEqual(keys));
});

describe('a stored goal', () => {
  const goal = {
    id: 'goal',
    unit: '%',
    start_value: 20,
    current_value: 19,
    target_value: 18,
    linked_metric_keys: '["body_fat_pct","body_weight"]',
  };

  // A sum is spread over its window, 18 / 30 = 0.6, and without a window there is no daily share.
  it.each([
    [{}, 'health.body_fat_pct', '%', 18],
    [{}, 'body_weight', 'kg', null],
    [{ goal_kind: 'race' }, 'body_fat_pct', '%', null],
    [{ reducer: 'sum', reducer_window_days: 30 }, 'body_fat_pct', '%', 0.6],
    [{ reducer: 'sum' }, 'body_fat_pct', '%', null],
  ])('%j asks of a day of %s in %s: %d', (own, key, unit, target) =>
    expect(dayTargetFor({ ...goal, ...own }, key, unit)).toBe(target),
  );

  it('is no race that lacks 100% of its way, and never done because of rounding', () => {
    expect(proximityOf({ ...goal, goal_kind: 'race' }).hasRange).toBe(false);
    // The way is 20 to 18. 18.005 is within the tolerance and counts as reached; 18.02 is not and
    // stays at 99.
    const percents = [18.005, 18.02, 17, 21].map((current_value) =>
      wholePercent(proximityOf({ ...goal, current_value })),
    );
    expect(percents).toEqual([100, 99, 150, 0]);
  });
});

describe('pace', () => {
  const window = { start: '2026-10-02', end: '2026-10-04', today: '2026-10-04' };
  // The first value falls on 1 October, the day before the window; the day has a single digit, so
  // nine values are the limit.
  const series = (...values: number[]) =>
    values.map((value, index) => ({ day: `2026-10-0${index + 1}`, value }));

  it('estimates the day of arrival from the points inside the window', () => {
    // 95 precedes the window and 10 follows it. The three points between fall by 1 a day, so the 8
    // left from 88 to 80 take 8 days.
    expect(goalPeriodComparison(series(95, 90, 89, 88, 10), window, 80, 'kg')).toMatchObject({
      velocityPerDay: -1,
      sampleCount: 3,
      daysToHit: 8,
      etaDate: '2026-10-12',
      valueDelta: { current: 88, previous: 95, delta: -7 },
    });
  });

  // The crawling series loses 0.001 a day and would need 8000 days, beyond the longest estimate.
  it.each([
    ['moves away', series(0, 88, 89, 90)],
    ['stands still', series(0, 88, 88, 88)],
    ['crawls', series(0, 88.002, 88.001, 88)],
    ['has arrived', series(0, 82, 81, 80)],
  ])('gives no estimate for a goal that %s', (_, points) =>
    expect(goalPeriodComparison(points, window, 80).etaDate).toBeNull(),
  );

  // Losing 2 in 10 days reaches 90 after 50 days, on 20 February. Two points on one day span no
  // time and give no verdict.
  it.each([
    ['2026-01-11', '2026-02-10', false],
    ['2026-01-11', '2026-02-20', true],
    ['2026-01-01', '2026-02-20', null],
  ])('100 on 1 January, 98 on %s: 90 by %s is %s', (date, deadline, verdict) => {
    const points = [
      { date: '2026-01-01', value: 100 },
      { date, value: 98 },
    ];
    expect(isOnPace(points, 90, deadline)).toBe(verdict);
  });

  // Start equals target, so the trend must end within 1 % of 80, or 0.8, on either side: losing
  // too much fails as well.
  it.each([
    [84, false],
    [80.3, true],
    [76, false],
  ])('80 kg are held by whoever weighs %d kg after a month: %s', (value, verdict) => {
    const points = [
      { date: '2026-01-01', value: 80 },
      { date: '2026-01-31', value },
    ];
    expect(isOnPace(points, 80, '2026-02-01', 80)).toBe(verdict);
  });
});

/*
 * Checks series, period comparisons, rolling figures and the night tile with short runs of daily
 * values. They mostly end on the anchor, so the running week holds three of them, Monday to
 * Wednesday. The expected figures hang on this calendar: another anchor would move values between
 * the week, the period before it and neither.
 */
import { describe, expect, it } from 'vitest';
import { addDays } from '../days/civil-day';
import { buildMetricSeries, type MetricSeriesInput } from './build-series';
import { buildNightTileModel, type NightDaily } from './night-model';
import { METRIC_DISPLAY_PAGES } from './pages';
import { metricPeriodSummary, metricPreviousOnBuckets } from './period-summary';
import { metricRollingRange } from './rolling';

/** A Wednesday. */
const anchor = '2026-08-26';

/** Consecutive days that end on `last`; null skips a day. */
const days = (values: readonly (number | null)[], last = anchor) =>
  values.flatMap((value, index) =>
    value === null ? [] : { day: addDays(last, index + 1 - values.length), value },
  );
const times = (count: number, value: number): number[] => Array(count).fill(value);

const series = (input: Partial<MetricSeriesInput>) =>
  buildMetricSeries({ daily: [], profileId: 'P0', timeframeId: 'week', anchor, ...input });

// A negative offset counts as 0, and the month ignores its 2. The 182 days start on a Thursday and
// so touch 27 calendar weeks; the 365 days touch August twice, hence 13 months.
describe('the range of a series', () => {
  it.each([
    ['week', 0, '2026-08-24', '2026-08-30', '2026-08-17', 7],
    ['week', 2, '2026-08-10', '2026-08-16', '2026-08-03', 7],
    ['week', -1, '2026-08-24', '2026-08-30', '2026-08-17', 7],
    ['month', 2, '2026-07-28', anchor, '2026-06-28', 30],
    ['six_months', 0, '2026-02-26', anchor, '2025-08-28', 27],
    ['year', 0, '2025-08-27', anchor, '2024-08-27', 13],
  ] as const)('%s, %i back', (timeframeId, offset, start, end, prevStart, count) => {
    const { buckets, ...built } = series({ timeframeId, offset });
    expect(built).toMatchObject({ displayStart: start, displayEnd: end, prevStart });
    expect([buckets.length, buckets[0]?.x, buckets.at(-1)?.end]).toEqual([count, start, end]);
  });

  it('keeps a week that spans New Year in one bucket', () => {
    const { buckets } = series({ timeframeId: 'six_months', anchor: '2027-01-05' });
    expect(buckets.slice(-2)).toMatchObject([
      { label: '2026-W53', x: '2026-12-28', end: '2027-01-03' },
      { label: '2027-W01', x: '2027-01-04', end: '2027-01-05' },
    ]);
  });
});

describe('buckets', () => {
  it.each([
    ['P3', 12, 30],
    ['P6', 6, 10],
    ['P7', 8, 10],
  ] as const)('%s folds a running week to %i with a goal of %i', (profileId, value, goal) => {
    // The running week covers three days, two with a value. The sum is 4 + 8 = 12 against a goal
    // of 3 × 10, the empty day included; the mean and the maximum keep the daily goal of 10.
    const input = { daily: days([4, null, 8]), timeframeId: 'six_months', goalValue: 10 } as const;
    const { buckets } = series({ ...input, profileId });
    expect(buckets.at(-1)).toMatchObject({ value, goal, count: 2, min: 4, max: 8 });
  });

  it('show a zero, and a gap for a missing or broken value', () => {
    const { buckets, periodMean } = series({ daily: days([0, Number.NaN, 6]) });
    expect(buckets.map(({ value }) => value)).toEqual([0, null, 6, null, null, null, null]);
    expect(periodMean).toBe(3);
  });

  it('take the band from days before the drawn range, in the banded profile only', () => {
    // Of these 40 days the week draws three; the 37 before it, all 50, supply the band that 92
    // stands out from.
    const daily = days([...times(39, 50), 92]);
    const { buckets, head } = series({ daily, profileId: 'P2' });
    expect(buckets.slice(0, 3).map(({ marker }) => marker)).toEqual(['circle', 'circle', 'square']);
    expect([buckets[0]?.band.upper, head.referenceValue]).toEqual([50, 50]);
    expect(series({ daily }).buckets[2]?.band.upper).toBeNull();
  });
});

it('draws the steps of the running day, which count in no mean', () => {
  const input = { daily: days([100, 100, 4]), profileId: 'P3', metricKey: 'steps' } as const;
  const means = { periodMean: 100, head: { currentValue: 4, referenceValue: 100 } };
  // The 4 is the current value but stays out of the mean. A day later it counts: 204 / 3 = 68, as
  // it does for sleep on the anchor day itself.
  expect(series(input)).toMatchObject(means);
  expect(series({ ...input, anchor: '2026-08-27' }).periodMean).toBe(68);
  const [night] = [{ ...input, profileId: 'P4', metricKey: 'sleep_asleep_min' } as const];
  expect(series(night).periodMean).toBe(68);
});

describe('the head', () => {
  it.each(['P4', 'P3'] as const)(
    'of %s refers to the mean of the days, as the summary does',
    (profileId) => {
      // The nine days hold 64 in all, a mean of about 7.1. Averaging monthly sums instead would
      // give (60 + 4) / 2 = 32.
      const daily = days([8, 8, 8, 8, 8, 8, 8, 4], '2026-08-25');
      const year = series({
        daily: [...daily, { day: '2026-07-31', value: 4 }],
        profileId,
        timeframeId: 'year',
      });
      const { current } = metricPeriodSummary(
        [...daily, { day: '2026-07-31', value: 4 }],
        year,
        profileId,
      );
      expect(year.head.referenceValue).toBe(current);
    },
  );

  it.each([
    ['P0', 107, null],
    ['P1', 101, '2026-08-24'],
    ['P7', 110, '2026-08-25'],
  ] as const)('of %s refers to %i', (profileId, referenceValue, referenceDay) => {
    // The 500 falls on the Sunday before the week and must affect nothing. The rest give a mean of
    // 321 / 3 = 107 and a difference of 110 - 101 = 9; of the two equal best values the earlier
    // day is named.
    const input = { daily: days([500, 101, 110, 110]), secondaryDaily: days([70]), profileId };
    expect(series(input).head).toMatchObject({
      referenceValue,
      referenceDay,
      currentValue: 110,
      currentDay: anchor,
      secondaryValue: 70,
      deltaToFirst: 9,
    });
  });

  it('is empty without values', () =>
    expect(series({ profileId: 'P7' }).head).toMatchObject({
      referenceValue: null,
      currentValue: null,
      currentDay: '',
      deltaToFirst: null,
    }));
});

it('rolls mean and envelope over the seven days that end on a day', () => {
  // 80 is dated 12 August, 82 the 18th and 84 the 19th. The seven days up to the 24th hold 82 and
  // 84, those up to the 25th only 84, and those up to the 26th nothing, so no point follows.
  const daily = days([80, null, null, null, null, null, 82, 84], '2026-08-19');
  expect(series({ daily, profileId: 'P1' }).rollingAverage).toEqual([
    { x: '2026-08-24', value: 83 },
    { x: '2026-08-25', value: 84 },
  ]);
  const monday = series({ daily, profileId: 'P1', anchor: '2026-08-24' });
  expect(monday.rollingAverage).toEqual([{ x: '2026-08-24', value: 83 }]);
  // Input order must not matter. By the 19th the 80 has left the seven days, which lifts the lower
  // edge to 82.
  expect(metricRollingRange([...daily].reverse()).slice(1)).toEqual([
    { x: '2026-08-18', lower: 80, upper: 82 },
    { x: '2026-08-19', lower: 82, upper: 84 },
  ]);
});

describe('the previous period', () => {
  // The values start on Monday 17 August. Those before the 24th average 48 / 6 = 8 and peak at 9;
  // the gap on the 18th doesn't count as zero.
  const daily = days([7, null, 9, 8, 8, 8, 8, 8, 8, 8]);

  it.each([
    ['P3', daily, { current: 8, previous: 8, delta: 0 }],
    ['P7', daily, { current: 8, previous: 9, delta: -1 }],
    ['P0', days([8]), { current: 8, previous: null, delta: null }],
  ] as const)('is compared in %s', (profileId, values, summary) =>
    expect(metricPeriodSummary(values, series({}), profileId)).toEqual(summary),
  );

  it('is laid on the current axis', () =>
    expect(metricPreviousOnBuckets(daily, series({}), 'P0')).toEqual([7, null, 9, 8, 8, 8, 8]));
});

describe('last night', () => {
  const model = (byKey: NightDaily) =>
    buildNightTileModel({ byKey, page: METRIC_DISPLAY_PAGES.sleep, anchor });

  it('is compared with the nights that have data', () => {
    // The 999 lies outside the seven nights compared. The average includes last night itself: (420
    // + 420 + 480) / 3 = 440.
    const { sleep } = model({
      sleep_asleep_min: days([999, null, null, null, null, 420, 420, 480]),
      sleep_deep_min: days([90]),
    });
    expect(sleep).toMatchObject({ lastNightMinutes: 480, averageMinutes: 440, deltaMinutes: 40 });
    expect(sleep.nights.map(({ segments }) => segments.length)).toEqual([0, 0, 0, 0, 1, 1, 4]);
    expect(sleep.nights.slice(-2).map(({ stacked }) => stacked)).toEqual([false, true]);
  });

  // Five days give a value but no placement yet. Without a value on the anchor day, the previous
  // pulse isn't carried over.
  it.each([
    [times(5, 52), { value: 52, placement: null, daysUntilBand: 6 }, true],
    [[...times(20, 52), 71], { value: 71, placement: 'above', daysUntilBand: 0 }, true],
    [[...times(20, 52), null], { value: null, placement: null }, false],
  ])('places the resting pulse (%#)', (values, restingHr, hasAnything) =>
    expect(model({ resting_hr_bpm: days(values) })).toMatchObject({ restingHr, hasAnything }),
  );

  // The anchor day decides: an RMSSD from the day before gives way to a current SDNN.
  it.each([
    [[40], 'hrv_rmssd_ms'],
    [[40, null], 'hrv_sdnn_ms'],
  ])('with RMSSD %j shows %s', (rmssd, key) =>
    expect(model({ hrv_rmssd_ms: days(rmssd), hrv_sdnn_ms: days([64]) }).hrv?.metricKey).toBe(key),
  );
});

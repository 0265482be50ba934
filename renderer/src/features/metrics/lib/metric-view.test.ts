/*
 * Checks the figures of a metric page by running `buildMetricView` on made-up results. `viewOf`
 * gives each named metric the same value on sixty days, so an expected mean is simply that value,
 * and adds device readings for the last day where a test needs them.
 */
import type { MetricDetailResult } from '@shared/activity/metric-detail';
import { addDays } from '@shared/days/civil-day';
import { resolveMetricDetailPage } from '@shared/metrics/display';
import type { MetricTimeframeId } from '@shared/metrics/timeframes';
import { expect, it } from 'vitest';
import { buildMetricView } from './metric-view';

const TODAY = '2026-08-26';

interface Recorded {
  readonly device: string;
  readonly minutes: number;
}

/** Sixty days of each value, up to today, whose readings a page has for the last one. */
function viewOf(
  metricKey: string,
  timeframeId: MetricTimeframeId,
  values: Record<string, number>,
  lastNight: Record<string, readonly Recorded[]> = {},
) {
  const page = resolveMetricDetailPage(metricKey);
  if (!page) throw new Error('No page');
  // Index 0 is 59 days ago and index 59 is today, so both ends count.
  const days = Array.from({ length: 60 }, (_, index) => addDays(TODAY, index - 59));
  const keys = page.keys.map((key) => {
    const value = values[key.replace('health.', '')];
    // A key of the page that the test doesn't name gets no days at all.
    const daily = value ? days.map((day) => ({ day, value, sampleCount: 1 })) : [];
    return {
      ...{ metricKey: key, daily, sources: [] },
      entries: (lastNight[key.replace('health.', '')] ?? []).map(({ device, minutes }) => ({
        ...{ id: `${device} ${key}`, metricKey: key, measuredAt: `${TODAY}T02:00:00Z`, day: TODAY },
        ...{ value: minutes, valueBoolean: null, notes: null },
        ...{ sourceType: 'device', sourceId: device },
      })),
      ...{ latestAt: null, latestSourceId: null },
    };
  });
  // Not withheld, since the view would be null otherwise.
  const data: MetricDetailResult = {
    ...{ ...page, keys, today: TODAY, timeZone: 'UTC', coverageStart: null, truncated: false },
    ...{ withheld: false, consent: 'shared', consentCategory: null, source: 'mirror' },
  };
  return buildMetricView(data, { metricKey, timeframeId, offset: 0, goalValue: null });
}

it('stretches the axis of a week by no earlier day', () => {
  // The week starts on Monday the 24th and today is Wednesday, so three of the sixty days remain.
  const view = viewOf('body_weight', 'week', { body_weight: 80 });
  expect(view?.envelope.map(({ x }) => x)).toEqual(['2026-08-24', '2026-08-25', TODAY]);
});

it('draws the sleep of a month without the time awake, like the figure above the chart', () => {
  const stages = { sleep_asleep_min: 400, sleep_deep_min: 400, sleep_awake_min: 60 };
  // The 60 minutes awake must not be added to the bar: it shows the 400 asleep, without stages.
  const night = viewOf('sleep_asleep_min', 'year', stages)?.nights.at(-1);
  expect(night).toMatchObject({ minutes: {}, unstagedMinutes: 400 });
});

it('shows a week of reported sleep as its mean night, not as a sum', () => {
  const view = viewOf('sleep_hours', 'six_months', { sleep_hours: 7 });
  // A sum over seven nights would be 49.
  expect(view?.series.head.currentValue).toBe(7);
});

const recorded = (watch: number, ring: number) => [
  { device: 'watch', minutes: watch },
  { device: 'ring', minutes: ring },
];

// The ring's stages add up to 95 + 215 + 130 = 440, the night's total, so its 215 of light sleep
// is expected. In the second case the watch reaches 330 and the ring 375, both short of 440, and
// the daily 260 stays.
it.each([
  ['as one of them did', recorded(260, 215), 215],
  ["as the server does where both devices' readings are cut off", recorded(170, 150), 260],
])('draws a night that two devices recorded %s', (_, sleep_light_min, light) => {
  const view = viewOf(
    'sleep_asleep_min',
    'week',
    { sleep_asleep_min: 440, sleep_deep_min: 95, sleep_light_min: 260, sleep_rem_min: 130 },
    { sleep_deep_min: recorded(60, 95), sleep_light_min, sleep_rem_min: recorded(100, 130) },
  );
  const night = view?.nights.find(({ x }) => x === TODAY);
  expect(night?.minutes).toMatchObject({ deep: 95, light, rem: 130 });
});

it('has a mean for each of the two pressures', () => {
  const pressures = { blood_pressure_systolic: 140, blood_pressure_diastolic: 90 };
  const view = viewOf('blood_pressure_systolic', 'month', pressures);
  // The second mean comes from a series built from the secondary key's own days; two different
  // values would reveal a mix-up.
  expect([view?.series.periodMean, view?.secondaryPeriodMean]).toEqual([140, 90]);
});

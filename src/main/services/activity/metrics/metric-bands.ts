/*
 * Builds, for each metric asked for, the latest finished day's value, its band and its marker.
 * Consent is settled per key first and decides where the days come from: the server for
 * unrestricted keys whose sensor rows the mirror lacks, local readings for the rest. Both routes
 * end in the same standing calculation, and a refused key runs through it with no days. Waits on
 * the server are followed by a check that the viewer is still current.
 */
import {
  METRIC_BANDS_DEFAULT_DAYS,
  METRIC_BANDS_MAX_DAYS,
  type MetricBandState,
  type MetricBandsArgs,
  type MetricBandsResult,
} from '@shared/activity/metric-bands';
import { clamp } from '@shared/core/numbers';
import { slices } from '@shared/core/slices';
import { addDays, laterDay } from '@shared/days/civil-day';
import {
  emptyMetricBand,
  metricBandAt,
  metricBandPlacement,
  metricDaysUntilBand,
  metricMarkerFor,
} from '@shared/metrics/band';
import { normaliseMetricBandKeys } from '@shared/metrics/band-keys';
import { isDailyMirrorKey } from '@shared/metrics/daily-mirror';
import { valuesByDay } from '@shared/metrics/day-values';
import { bareMetricKey } from '@shared/metrics/keys';
import type { MetricDayValue } from '@shared/metrics/series';
import { wholeDaysOf } from '@shared/metrics/whole-days';
import type { ClientFrame } from '../client-frame';
import { localReadings } from './local-readings';
import { isOmittedKey, type MetricSources } from './metric-sources';
import { STAFF_METRIC_DAILY_MAX_KEYS } from './staff-metric-daily';
import { metricConsent, type Viewer } from './viewer';

/** The latest whole day that isn't in the future, against its band. */
function standing(key: string, daily: readonly MetricDayValue[], today: string) {
  const byDay = wholeDaysOf(key, valuesByDay(daily.filter(({ day }) => day <= today)), today);
  // With no days the reduce keeps its empty seed, which makes the value null and the band empty.
  const day = [...byDay.keys()].reduce(laterDay, '');
  const value = byDay.get(day) ?? null;
  const band = day ? metricBandAt(byDay, day) : emptyMetricBand();
  return {
    day,
    value,
    band,
    marker: metricMarkerFor(value, band),
    daysUntilBand: metricDaysUntilBand(band),
    placement: metricBandPlacement(value, band),
  };
}

export async function loadMetricBands(
  sources: MetricSources,
  client: ClientFrame,
  viewer: Viewer,
  args: Pick<MetricBandsArgs, 'metricKeys' | 'days'>,
): Promise<MetricBandsResult> {
  const { userId, timeZone, today } = client;
  // Rounds down before clamping, so 2.9 days become 2, and 0 becomes 1.
  const days = clamp(Math.floor(args.days ?? METRIC_BANDS_DEFAULT_DAYS), 1, METRIC_BANDS_MAX_DAYS);
  const asked = normaliseMetricBandKeys(args.metricKeys);
  // A failed refresh is swallowed, because the bands can still be worked out from the days already
  // held. The account check stays outside the catch, so its error does reach the caller.
  if (asked.some(({ metricKey }) => isDailyMirrorKey(bareMetricKey(metricKey))))
    await sources.ensureDailyMirror(userId, days + 2).catch(() => {});
  viewer.assertCurrent();

  const keys = asked.map((key) => {
    const { consent, sources } = metricConsent(client, viewer, key.metricKey);
    return { sources, state: { ...key, ...consent } };
  });
  // A key limited to certain sources stays local, since the server's days can't be narrowed to
  // those sources here.
  const serverKeys = keys.flatMap(({ sources, state: { metricKey } }) =>
    !sources && isOmittedKey(metricKey) ? bareMetricKey(metricKey) : [],
  );
  const fromServer = new Map<string, readonly MetricDayValue[] | 'withheld'>();
  for (const slice of slices(serverKeys, STAFF_METRIC_DAILY_MAX_KEYS)) {
    const { series, withheld } = await sources.fetchDaily(userId, slice, days);
    viewer.assertCurrent();
    for (const key of slice)
      fromServer.set(key, withheld.includes(key) ? 'withheld' : (series[key] ?? []));
  }

  const stateOf = async ({ state, sources }: (typeof keys)[number]): Promise<MetricBandState> => {
    const { metricKey } = state;
    // An empty list from the server is an answer too, so only a key that was never sent there
    // falls through to the local rows.
    const daily =
      fromServer.get(bareMetricKey(metricKey)) ??
      (await localReadings(client, metricKey, addDays(today, -days - 1), sources)).daily;
    return daily === 'withheld'
      ? { ...state, ...standing(metricKey, [], today), withheld: true, consent: 'notShared' }
      : { ...state, ...standing(metricKey, daily, today) };
  };
  const states: MetricBandState[] = [];
  // Awaited one by one, which keeps the order of the keys and avoids several large local reads at
  // once.
  for (const key of keys) states.push(await stateOf(key));
  viewer.assertCurrent();
  return { clientUserId: userId, timeZone, today, keys: states };
}

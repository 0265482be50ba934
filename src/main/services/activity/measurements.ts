/** What people measured or a formula derived, as opposed to the streams of sensors. */

import type { Trend, WeekTrend } from '@shared/activity/activity-feed';
import { deltaIsFlat } from '@shared/analytics/trend';
import { groupBy } from '@shared/core/group-by';
import { isFiniteNumber } from '@shared/core/guards';
import { mean, sum } from '@shared/core/numbers';
import { addDays, eachDay } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { ACTIVE_METRIC_SOURCES } from '@shared/metrics/active-sources';
import { dailyAggFor } from '@shared/metrics/catalogue';
import { DAILY_MIRROR_SOURCES } from '@shared/metrics/daily-mirror';
import { allKeysFor, canonicalMetricKey } from '@shared/metrics/keys';
import { NEWEST_ENTRY_FIRST } from '@shared/metrics/newest-entry';
import type { MetricEntry } from '../metrics/window-reader';
import type { Where } from '../persistence/reader/query';
import { type ClientFrame, duringDays } from './client-frame';

/** The two weeks of a trend reach this far back from its last day. */
export const TREND_LOOKBACK_DAYS = 13;

const PULSE_INPUT_KEYS = ['cardiovascular_day_input', 'health.cardiovascular_day_input'];

export const measurementsOf = (
  userId: string,
  keys?: readonly string[],
): Where<'metric_entries'> => ({
  user_id: userId,
  // The second condition adds nothing but the index on client and time, which leaves sensors out.
  source_type: { in: ACTIVE_METRIC_SOURCES, notIn: DAILY_MIRROR_SOURCES },
  metric_key: { in: keys?.flatMap(allKeysFor), notIn: PULSE_INPUT_KEYS, not: null },
});

/**
 * With the answers in check-ins, which the feed and the calendar show as a check-in: a weight that
 * the client gave there is their latest one on every other screen.
 */
export const readingsOf = (userId: string, keys?: readonly string[]): Where<'metric_entries'> => ({
  ...measurementsOf(userId, keys),
  source_type: { in: [...ACTIVE_METRIC_SOURCES, 'survey'], notIn: DAILY_MIRROR_SOURCES },
});

/**
 * Finds the measurements of the client's days `from` through `to` by their key, newest first. A new
 * application may store what the old one did under another spelling.
 */
export function metricContext(
  client: ClientFrame,
  keys: readonly string[] | undefined,
  from: string,
  to: string,
): (key: string) => readonly MetricEntry[] {
  const entries = client.reader.rows('metric_entries', {
    where: { ...readingsOf(client.userId, keys), measured_at: duringDays(client, from, to) },
    orderBy: NEWEST_ENTRY_FIRST,
  });
  const byKey = groupBy(entries, ({ metric_key }) => canonicalMetricKey(metric_key ?? ''));
  return (key) => byKey.get(canonicalMetricKey(key)) ?? [];
}

/** The numbers of each day, in the order of the entries. */
export function readingsByDay(entries: readonly MetricEntry[], timeZone: string) {
  const days = groupBy(entries, (entry) => dayKeyInZone(entry.measured_at, timeZone));
  return (day: string): number[] =>
    (days.get(day) ?? []).map((entry) => entry.value_number).filter(isFiniteNumber);
}

/** A day's one value, from its readings newest first. */
export function dayValue(key: string, readings: readonly number[]): number | null {
  const [latest] = readings;
  if (latest === undefined) return null;
  return { sum: sum(readings), avg: mean(readings), latest }[dailyAggFor(key)];
}

export function classifyTrend(rolling: number | null, previous: number | null): Trend | null {
  if (rolling === null || previous === null) return null;
  if (previous === 0 || deltaIsFlat(rolling, previous)) return 'flat';
  return rolling > previous ? 'up' : 'down';
}

/** The seven days that end on a day, against the seven before. */
export function weekTrend(
  valuesOn: (day: string) => number | number[],
  lastDay: string,
): WeekTrend {
  const values = eachDay(addDays(lastDay, -TREND_LOOKBACK_DAYS), lastDay).map(valuesOn);
  const [previous, rolling] = [mean(values.slice(0, 7).flat()), mean(values.slice(7).flat())];
  return {
    rolling_avg_7d: rolling,
    prev_avg_7d: previous,
    trend: classifyTrend(rolling, previous),
  };
}

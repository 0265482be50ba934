/** What people measured or a formula derived, as opposed to the streams of sensors. */

import type { Trend, WeekTrend } from '@shared/activity/activity-feed';
import { deltaIsFlat } from '@shared/analytics/trend';
import { groupBy } from '@shared/core/group-by';
import { mean } from '@shared/core/numbers';
import { addDays } from '@shared/days/civil-day';
import { ACTIVE_METRIC_SOURCES } from '@shared/metrics/active-sources';
import { aggregateDailyHealth } from '@shared/metrics/daily-fold';
import { DAILY_MIRROR_SOURCES } from '@shared/metrics/daily-mirror';
import { type ValuesByDay, valuesBetween, valuesByDay } from '@shared/metrics/day-values';
import { allKeysFor, canonicalMetricKey } from '@shared/metrics/keys';
import { NEWEST_ENTRY_FIRST } from '@shared/metrics/newest-entry';
import { dailySampleOf } from '../metrics/daily-sample';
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

/** The days of one metric as its page draws them: with one value each, however often it was entered. */
export const dayValuesOf = (
  key: string,
  entries: readonly MetricEntry[],
  timeZone: string,
): ValuesByDay =>
  valuesByDay(
    aggregateDailyHealth(
      entries.flatMap((entry) => dailySampleOf(entry) ?? []),
      key,
      timeZone,
    ),
  );

export function classifyTrend(rolling: number | null, previous: number | null): Trend | null {
  if (rolling === null || previous === null) return null;
  if (previous === 0 || deltaIsFlat(rolling, previous)) return 'flat';
  return rolling > previous ? 'up' : 'down';
}

/** The whole days of the week that ends on a day, against the seven before. */
export function weekTrend(byDay: ValuesByDay, lastDay: string): WeekTrend {
  const firstDay = addDays(lastDay, -6);
  const previous = mean(valuesBetween(byDay, addDays(firstDay, -7), addDays(firstDay, -1)));
  const rolling = mean(valuesBetween(byDay, firstDay, lastDay));
  return {
    rolling_avg_7d: rolling,
    prev_avg_7d: previous,
    trend: classifyTrend(rolling, previous),
  };
}

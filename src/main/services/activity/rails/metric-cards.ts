/*
 * Picks the metrics measured last within the compared periods and makes a card of each. The keys
 * are chosen first, by an aggregate, and their entries are then read from further back, for the
 * trend's sake. Daily values fill the series, whole days feed the comparison and the trend, and
 * the newest entry gives the latest reading.
 */
import type { MetricComparisonCard } from '@shared/activity/comparison-rail';
import { metricPeriodComparison } from '@shared/analytics/comparison';
import type { ComparisonWindow } from '@shared/analytics/comparison-window';
import { groupBy } from '@shared/core/group-by';
import { addDays, eachDay } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { metricUnitFor } from '@shared/metrics/catalogue';
import { canonicalMetricKey } from '@shared/metrics/keys';
import { wholeDaysOf } from '@shared/metrics/whole-days';
import { z } from 'zod';
import type { MetricEntry } from '../../metrics/window-reader';
import { type ClientFrame, duringDays } from '../client-frame';
import {
  dayValuesOf,
  metricContext,
  readingsOf,
  TREND_LOOKBACK_DAYS,
  weekTrend,
} from '../measurements';

const RAIL_METRIC_LIMIT = 6;

/** The keys that were measured last, so that only their entries have to be read. */
export function latestMetricKeys(
  client: ClientFrame,
  from: string,
  to: string,
  limit: number,
): string[] {
  // The unary + stops SQLite from grouping by way of an index on metric_key, which leaves it free
  // to find the rows by their time. The key as second sort term settles ties the same way each
  // time.
  const keys = client.reader
    .aggregate({
      from: {
        metric_entries: {
          ...readingsOf(client.userId),
          measured_at: duringDays(client, from, to),
        },
      },
      sql: 'SELECT metric_key FROM metric_entries GROUP BY +metric_key ORDER BY max(measured_at) DESC, 1',
      row: z.object({ metric_key: z.string() }),
    })
    .map(({ metric_key }) => metric_key);
  // The keys arrive newest first, and a group's first member is its most recent spelling. The
  // limit comes after the grouping, so two spellings of one metric don't take up two places.
  return [...groupBy(keys, canonicalMetricKey).values()]
    .flatMap(([newestSpelling]) => newestSpelling ?? [])
    .slice(0, limit);
}

/** Of a metric that is answered in words, or by yes or no. */
function answeredDays(
  entries: readonly MetricEntry[],
  { timeZone }: ClientFrame,
  shownDays: readonly string[],
): number {
  // A set of days, so two answers on one day count once.
  const answered = new Set(entries.map((entry) => dayKeyInZone(entry.measured_at, timeZone)));
  return shownDays.filter((day) => answered.has(day)).length;
}

export function buildMetricCards(
  client: ClientFrame,
  window: ComparisonWindow,
): MetricComparisonCard[] {
  if (window.length <= 0) return [];
  const { start, end } = window;
  const first = window.prevStart ?? start;
  const keys = latestMetricKeys(client, first, end, RAIL_METRIC_LIMIT);
  const from = addDays(first, -TREND_LOOKBACK_DAYS);
  const entriesOf = metricContext(client, keys, from, end);
  const shownDays = eachDay(start, end);

  return keys.map((key) => {
    const entries = entriesOf(key);
    const daily = dayValuesOf(key, entries, client.timeZone);
    // Drops a running day that can't be compared yet: 250 ml of water so far today shows in the
    // series and as the latest value, but not in the comparison.
    const wholeDays = wholeDaysOf(key, daily, client.today);
    // Relies on the entries being ordered newest first. The reading may lie in the previous
    // period.
    const [latest] = entries;
    const unit = metricUnitFor(key);
    // Without a daily number the count of answered days replaces the one from the comparison.
    // Otherwise false is spread, which adds nothing.
    return {
      metric_key: key,
      unit,
      latestValue: latest?.value_number ?? null,
      latestText: latest?.value_text ?? null,
      latestBoolean: latest?.value_boolean ?? null,
      measuredAt: latest?.measured_at ?? null,
      comparison: {
        ...metricPeriodComparison(wholeDays, window, unit),
        ...(daily.size === 0 && { daysWithData: answeredDays(entries, client, shownDays) }),
      },
      trend: weekTrend(wholeDays, end),
      series: shownDays.map((day) => daily.get(day) ?? null),
    };
  });
}

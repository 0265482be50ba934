/*
 * Turns a client's measurements into progress statistics: a trend for each metric, counts by
 * category, highlights, and figures on how regularly entries come in. Entries are grouped by
 * canonical key, each group is folded into daily values, and a trend compares the first of those
 * with the last. Category counts and highlights are drawn from the finished trends, while the
 * summary counts the entries themselves. The entries have to arrive oldest first, as the runs and
 * the last entry are read from their order.
 */
import type {
  CategoryStats,
  ProgressAnalytics,
  ProgressCategory,
  ProgressMetricTrend,
  TrendDirection,
} from '@shared/analytics/client-analytics';
import { groupBy } from '@shared/core/group-by';
import { DAY_MS } from '@shared/days/civil-day';
import type { ClientDay } from '@shared/days/client-day';
import { canonicalMetricKey } from '@shared/metrics/keys';
import { type ProgressEntry, valuesOverTime } from './progress-entries';
import { between, calendarDaysSince, daysBefore, isoInstant } from './time-spans';
import { directionOf } from './trend-direction';

const HIGHLIGHTS = 5;
/**
 * A stable metric with fewer daily values than this isn't yet called stagnant.
 */
const STAGNANT_FROM_POINTS = 5;
/** The longest pause that doesn't end a run of entries. */
const RUN_GAP_MS = 7 * DAY_MS;

/** The first match wins. */
const CATEGORY_WORDS = [
  ['bodyWeight', /^(?!.*lift).*weight/],
  ['bodyComposition', /body fat|muscle mass|lean mass/],
  ['measurements', /chest|waist|hips|arm|thigh|circumference/],
  ['performance', /lift|rep|max|time|distance/],
  ['wellness', /sleep|stress|energy|mood|recovery/],
] as const;

/**
 * The order of the tests decides where several would match. In 'deadlift weight' the look-ahead
 * for 'lift' refuses body weight, and the name goes on to performance.
 */
export const classifyMetricCategory = (name: string): ProgressCategory | 'other' =>
  CATEGORY_WORDS.find(([, words]) => words.test(name.toLowerCase()))?.[0] ?? 'other';

/** Entries without a number are left out; as zeros they would read as a fall of 100 %. */
function trendOf(
  metricKey: string,
  entries: readonly ProgressEntry[],
  client: ClientDay,
): ProgressMetricTrend[] {
  // These are daily values, so dataPoints below counts days and not entries.
  const history = valuesOverTime(metricKey, entries, client);
  const [first, last] = [history[0], history.at(-1)];
  // Without a single value there is no trend. With exactly one, first and last are the same and
  // the change is 0.
  if (!first || !last) return [];
  const change = last.value - first.value;
  // changePercent has no sign, as the direction is in trend; from a start of 0 there is no ratio,
  // and it stays 0. The category is found from the stored key with its underscores turned into
  // spaces, since the patterns contain spaces.
  return [
    {
      metricId: entries.find(({ metricId }) => metricId)?.metricId ?? metricKey,
      metricKey,
      metricName: metricKey,
      category: classifyMetricCategory(entries[0]?.metricKey?.replaceAll('_', ' ') ?? ''),
      dataPoints: history.length,
      trend: directionOf(last.value, first.value),
      currentValue: last.value,
      startValue: first.value,
      change,
      changePercent: first.value === 0 ? 0 : Math.abs(change / first.value) * 100,
      lastUpdated: last.date,
      history,
    },
  ];
}

/**
 * Trends classed as 'other' are in none of these counts, so the categories needn't add up to all
 * trends.
 */
function calculateCategoryStats(
  trends: readonly ProgressMetricTrend[],
  category: ProgressCategory,
): CategoryStats {
  const own = trends.filter((trend) => trend.category === category);
  const count = (direction: TrendDirection) =>
    own.filter(({ trend }) => trend === direction).length;
  return {
    metricsCount: own.length,
    improving: count('improving'),
    declining: count('declining'),
    stable: count('stable'),
  };
}

/**
 * Counts entries, not days: entries on days 0, 7 and 15 make runs of 1, 2 and 1. Starting from
 * -Infinity, the first entry opens a run, and a client without entries gets 0 for both figures.
 * The current run is 0 once the last entry is more than the gap ago.
 */
function runsOf(entries: readonly ProgressEntry[], now: number) {
  let [run, longestStreak, previous] = [0, 0, -Infinity];
  for (const { at } of entries) {
    run = at - previous <= RUN_GAP_MS ? run + 1 : 1;
    longestStreak = Math.max(longestStreak, run);
    previous = at;
  }
  return { longestStreak, currentStreak: now - previous <= RUN_GAP_MS ? run : 0 };
}

/** `entries` are oldest first. */
export function computeProgressAnalytics(
  entries: readonly ProgressEntry[],
  subject: ClientDay & { readonly now: number; readonly isWithheld?: boolean },
): ProgressAnalytics {
  const { now, isWithheld = false } = subject;
  // An entry without a key is grouped by its metric id, and without either under 'unknown'.
  const byMetric = groupBy(entries, ({ metricKey, metricId }) =>
    canonicalMetricKey(metricKey ?? metricId ?? 'unknown'),
  );
  // The newest entry's spelling of the key names the trend, while the group may hold several.
  const trends = [...byMetric].flatMap(([key, ofMetric]) =>
    trendOf(ofMetric.at(-1)?.metricKey ?? key, ofMetric, subject),
  );
  // The filter makes a new array, so sorting here leaves the order of trends alone.
  const biggest = (direction: TrendDirection) =>
    trends
      .filter(({ trend }) => trend === direction)
      .sort((a, b) => b.changePercent - a.changePercent)
      .slice(0, HIGHLIGHTS);
  // Sensor readings would make a client look active who enters nothing. If there is no own entry,
  // the spread below adds neither field.
  const lastOwn = entries.findLast(({ isOwn }) => isOwn);
  return {
    summary: {
      metricsTracked: byMetric.size,
      totalEntries: entries.length,
      avgEntriesPerWeek: (between(entries, daysBefore(now, 30)).length / 30) * 7,
      ...runsOf(entries, now),
      ...(lastOwn && {
        lastEntryDate: isoInstant(lastOwn.at),
        daysSinceLastEntry: calendarDaysSince(lastOwn.at, subject),
      }),
      isWithheld,
    },
    trends,
    categories: {
      bodyWeight: calculateCategoryStats(trends, 'bodyWeight'),
      bodyComposition: calculateCategoryStats(trends, 'bodyComposition'),
      measurements: calculateCategoryStats(trends, 'measurements'),
      performance: calculateCategoryStats(trends, 'performance'),
      wellness: calculateCategoryStats(trends, 'wellness'),
    },
    highlights: {
      biggestImprovements: biggest('improving'),
      concerningDeclines: biggest('declining'),
      stagnant: trends
        .filter(({ trend, dataPoints }) => trend === 'stable' && dataPoints >= STAGNANT_FROM_POINTS)
        .slice(0, HIGHLIGHTS),
    },
  };
}

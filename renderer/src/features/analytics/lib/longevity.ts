/*
 * Compares a client's recent health readings with those before them, for a fixed list of metrics.
 * For each metric the series under any of its spellings are merged by day, reduced to whole days
 * and cut into two adjoining windows, whose means give the change in percent. The metric's
 * direction then turns that change into a trend. A metric without readings still gets an entry,
 * with null for its figures, so the result has the length and order of the list.
 */
import { mean } from '@shared/core/numbers';
import { addDays } from '@shared/days/civil-day';
import { valuesByDay } from '@shared/metrics/day-values';
import { allKeysFor } from '@shared/metrics/keys';
import { wholeDaysOf } from '@shared/metrics/whole-days';

export const LONGEVITY_CATEGORIES = ['heart', 'sleep', 'activity', 'vitals'] as const;

type Category = (typeof LONGEVITY_CATEGORIES)[number];
/** Which way of change is an improvement. */
type Direction = 'up' | 'down' | 'neutral';

const metric = (key: string, label: string, category: Category, direction: Direction) => ({
  key,
  label,
  category,
  direction,
});

export const LONGEVITY_METRICS = [
  metric('resting_hr_bpm', 'Resting HR', 'heart', 'down'),
  metric('hrv_rmssd_ms', 'HRV', 'heart', 'up'),
  metric('vo2_max', 'VO2 Max', 'heart', 'up'),
  metric('sleep_asleep_min', 'Sleep Duration', 'sleep', 'up'),
  metric('sleep_deep_min', 'Deep Sleep', 'sleep', 'up'),
  metric('sleep_rem_min', 'REM Sleep', 'sleep', 'up'),
  metric('steps_daily', 'Steps', 'activity', 'up'),
  metric('active_energy_kcal', 'Active Energy', 'activity', 'up'),
  metric('exercise_minutes', 'Exercise Time', 'activity', 'up'),
  metric('spo2_pct', 'Blood Oxygen', 'vitals', 'up'),
  metric('respiratory_rate', 'Respiratory Rate', 'vitals', 'neutral'),
  metric('body_temperature', 'Body Temperature', 'vitals', 'neutral'),
];

export const LONGEVITY_KEYS = LONGEVITY_METRICS.map(({ key }) => key);

const WINDOW_DAYS = 30;
/** Both windows. */
export const LONGEVITY_DAYS = 2 * WINDOW_DAYS;
/**
 * Changes up to and including this size are called stable, except for neutral metrics.
 */
const STABLE_PERCENT = 2;

/**
 * A neutral metric is neither better nor worse, so it is told which way it moved, with no
 * tolerance: 100 to 99 is already 'decreasing'.
 */
function trendOf(percentChange: number, direction: Direction) {
  if (direction === 'neutral') {
    if (percentChange === 0) return 'stable';
    return percentChange > 0 ? 'increasing' : 'decreasing';
  }
  if (Math.abs(percentChange) <= STABLE_PERCENT) return 'stable';
  // Improving means that the change and the wanted direction agree. A resting pulse from 50 to 55
  // is +10 %, the wanted direction is down, and so it is 'declining'.
  return percentChange > 0 === (direction === 'up') ? 'improving' : 'declining';
}

interface DaySeries {
  readonly metricKey: string;
  readonly daily: readonly { readonly day: string; readonly value: number }[];
}

/** The client's last 30 whole days against the 30 before. `series` hold one value per client day. */
export function computeLongevityMetrics(series: readonly DaySeries[], today: string) {
  return LONGEVITY_METRICS.map((definition) => {
    const spellings = allKeysFor(definition.key);
    const own = series.filter(({ metricKey }) => spellings.includes(metricKey));
    const values = own.flatMap(({ daily }) => daily);
    const days = wholeDaysOf(definition.key, valuesByDay(values), today);
    // The lower bound is left out and the upper one included, which makes exactly 30 days. For
    // 2026-09-06 the first window is 8 August to 6 September and the second 9 July to 7 August,
    // with no day in both. Days compare correctly as strings because they are written year first.
    const windowUpTo = (last: string) =>
      [...days]
        .filter(([day]) => day > addDays(last, -WINDOW_DAYS) && day <= last)
        .sort(([a], [b]) => (a < b ? -1 : 1))
        .map(([, value]) => value);
    const timeSeries = windowUpTo(today);
    const current = mean(timeSeries);
    const previous = mean(windowUpTo(addDays(today, -WINDOW_DAYS)));
    // A previous mean of 0 gives null like a missing one, as a percentage of zero has no meaning.
    // A current mean of 0 is a real value, hence the explicit null check.
    const percentChange =
      current !== null && previous ? ((current - previous) / previous) * 100 : null;
    const trend = percentChange === null ? null : trendOf(percentChange, definition.direction);
    return {
      ...definition,
      current,
      previous,
      percentChange,
      trend,
      timeSeries,
      dataPoints: days.size,
    } as const;
  });
}

export type MetricSummary = ReturnType<typeof computeLongevityMetrics>[number];

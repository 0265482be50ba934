import { finiteOrNull } from '../core/numbers';
import { dailyAggFor } from '../metrics/catalogue';
import { allKeysFor } from '../metrics/keys';
import type { TableRow } from '../sdk/table-row';
import { followedKeys, goalReadings } from './progress';

/** Whether a reading in the metric's unit may stand under the goal's. */
export function goalUnitMatchesMetric(
  goalUnit: string,
  metricUnit: string | null | undefined,
): boolean {
  const unit = goalUnit.trim().toLowerCase();
  return !metricUnit || !unit || unit === metricUnit.trim().toLowerCase();
}

/**
 * The goal's target on the scale of a metric's day values: a sum's share of one day. Null for a metric
 * that the goal doesn't follow, or which only accompanies the one that has the goal's unit.
 */
export function dayTargetFor(
  goal: TableRow<'client_goals'>,
  key: string,
  metricUnit: string | null | undefined,
): number | null {
  const { target } = goalReadings(goal);
  const isFollowed = followedKeys(goal).some((linked) => allKeysFor(key).includes(linked));
  if (target === null || !isFollowed) return null;
  if (!goalUnitMatchesMetric(goal.unit ?? '', metricUnit)) return null;
  if (goal.reducer !== 'sum') return target;
  const days = finiteOrNull(goal.reducer_window_days);
  return days ? target / days : null;
}

/** Whether the goal's value begins anew each day, as today's steps do: then no day leads to the next. */
export function isDailyGoal(goal: TableRow<'client_goals'>): boolean {
  const [key = ''] = followedKeys(goal);
  const isLatest = (goal.reducer ?? 'latest') === 'latest';
  return dailyAggFor(key) === 'sum' && (isLatest || finiteOrNull(goal.reducer_window_days) === 1);
}

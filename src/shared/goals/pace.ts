/** How fast a goal's measurements move, and where that leads. */
import { absoluteComparison, type ComparisonValue } from '../analytics/comparison';
import { roundTo, sum } from '../core/numbers';
import { addDays, DAY_MS, utcMidnight } from '../days/civil-day';
import { GOAL_EPSILON } from './progress';

export interface DayValue {
  readonly day: string;
  readonly value: number;
}

export interface GoalPace {
  readonly currentValue: number | null;
  /** The last value before the window. */
  readonly baselineValue: number | null;
  readonly valueDelta: ComparisonValue;
  readonly velocityPerDay: number | null;
  readonly velocityPerDayRounded: number | null;
  readonly sampleCount: number;
  readonly daysToHit: number | null;
  readonly etaDate: string | null;
}

/** Slower than this is standing still. */
const MIN_VELOCITY = 1e-9;
/** A value that is to be held may move by this share of it. */
const HELD_WITHIN = 0.01;
/** An estimate ten years out says nothing. */
const MAX_ESTIMATE_DAYS = 3650;

/** The least-squares line through measurements; null when they don't span any time. */
function trendLine(points: readonly { readonly at: number; readonly value: number }[]) {
  const origin = points[0]?.at ?? 0;
  const dayOf = (at: number) => (at - origin) / DAY_MS;
  const total = (term: (x: number, y: number) => number) =>
    sum(points.map(({ at, value }) => term(dayOf(at), value)));

  const [n, sumX, sumY] = [points.length, total((x) => x), total((_, y) => y)];
  const denominator = n * total((x) => x * x) - sumX * sumX;
  if (!(Math.abs(denominator) >= 1e-12)) return null;
  const slopePerDay = (n * total((x, y) => x * y) - sumX * sumY) / denominator;
  const intercept = (sumY - slopePerDay * sumX) / n;
  return { slopePerDay, valueAt: (at: number) => intercept + slopePerDay * dayOf(at) };
}

export const linearSlopePerDay = (series: readonly DayValue[]): number | null =>
  trendLine(series.map(({ day, value }) => ({ at: utcMidnight(day).getTime(), value })))
    ?.slopePerDay ?? null;

function daysToTarget(current: number, target: number, velocity: number): number | null {
  if (Math.abs(velocity) <= MIN_VELOCITY) return null;
  const days = (target - current) / velocity;
  return days > 0 && days < MAX_ESTIMATE_DAYS ? Math.round(days) : null;
}

/** `series` is ascending by day. */
export function goalPeriodComparison(
  series: readonly DayValue[],
  window: { readonly start: string; readonly end: string; readonly today: string },
  targetValue: number | null,
  unit?: string | null,
): GoalPace {
  const points = series.filter(({ day }) => day >= window.start && day <= window.end);
  const currentValue = points.at(-1)?.value ?? null;
  const baselineValue = series.findLast(({ day }) => day < window.start)?.value ?? null;
  const velocity = linearSlopePerDay(points);
  const daysToHit =
    currentValue === null || targetValue === null || velocity === null
      ? null
      : daysToTarget(currentValue, targetValue, velocity);
  return {
    currentValue,
    baselineValue,
    valueDelta: absoluteComparison(currentValue, baselineValue, unit),
    velocityPerDay: velocity,
    velocityPerDayRounded: velocity === null ? null : roundTo(velocity, 4),
    sampleCount: points.length,
    daysToHit,
    etaDate: daysToHit === null ? null : addDays(window.today, daysToHit),
  };
}

/**
 * Whether the trend of the points, oldest first, reaches the target by the deadline. Null when they
 * give no trend: too little data gives no verdict.
 */
export function isOnPace(
  points: readonly { readonly date: string; readonly value: number }[],
  target: number,
  deadline: string,
  start?: number | null,
): boolean | null {
  const line = trendLine(points.map(({ date, value }) => ({ at: Date.parse(date), value })));
  if (!line) return null;
  const shortfall = target - line.valueAt(Date.parse(deadline));
  const way = target - (start ?? points[0]?.value ?? target);
  if (Math.abs(way) < GOAL_EPSILON)
    return Math.abs(shortfall) <= Math.max(GOAL_EPSILON, Math.abs(target) * HELD_WITHIN);
  return Math.sign(way) * shortfall <= GOAL_EPSILON;
}

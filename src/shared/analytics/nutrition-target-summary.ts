import { mean, percentOf } from '../core/numbers';
import { nutritionBandSide } from '../nutrition/nutrition-band';

export interface NutritionTargetSummary {
  readonly loggedDays: number;
  readonly avgActual: number | null;
  readonly avgTarget: number | null;
  /** What stands beside `avgTarget`: a feast on a day off must not count against the other days. */
  readonly avgCompared: number | null;
  readonly avgVsTargetPct: number | null;
  /** Days with both a log and a target. */
  readonly basisDays: number;
  /** Null without a basis day, never 0. */
  readonly hitDays: number | null;
  readonly hitRatePct: number | null;
  readonly targetBasis: 'no-logs' | 'unresolved' | 'resolved';
}

/** What a client ate on the logged days of a window, against each day's own target. */
export function nutritionTargetSummary(
  actualByDay: ReadonlyMap<string, number>,
  targetOf: (day: string) => number | null | undefined,
  days: readonly string[],
): NutritionTargetSummary {
  const logged = days.flatMap((day) => {
    const actual = actualByDay.get(day);
    return actual === undefined ? [] : [{ actual, target: targetOf(day) }];
  });
  // Who sets 0 wants none.
  const judged = logged.filter(({ target }) => target);
  const targets = judged.flatMap(({ target }) => target ?? []);
  const hits = logged.filter((day) => nutritionBandSide(day.actual, day.target) === 'within');
  const avgActual = mean(logged.map(({ actual }) => actual));
  const avgTarget = mean(targets);
  const avgCompared = mean((judged.length > 0 ? judged : logged).map(({ actual }) => actual));
  const withoutTargets = logged.length ? 'unresolved' : 'no-logs';
  return {
    loggedDays: logged.length,
    avgActual,
    avgTarget,
    avgCompared,
    avgVsTargetPct:
      avgCompared === null || avgTarget === null ? null : percentOf(avgCompared, avgTarget),
    basisDays: targets.length,
    hitDays: targets.length ? hits.length : null,
    hitRatePct: percentOf(hits.length, targets.length),
    targetBasis: targets.length ? 'resolved' : withoutTargets,
  };
}

import { mean, roundTo, sum } from '@shared/core/numbers';
import { addDays } from '@shared/days/civil-day';
import { CORRELATION_LAGS, CORRELATION_MIN_OVERLAP_DAYS } from '@shared/insights/correlations';
import type { ValuesByDay } from '@shared/metrics/day-values';

export interface Correlation {
  /** The rank correlation, from -1 to 1. */
  readonly rho: number;
  /** Positive: B followed A by so many days. Negative: A followed B. */
  readonly lagDays: number;
  readonly sampleSize: number;
  readonly confidence: 'high' | 'medium' | 'low';
}

/** Trying five lags finds a better one by chance, so a lag has to win clearly. */
const LAG_PENALTY = 0.15;

/** Equal values share the mean of their ranks. */
function centredRanks(values: readonly number[]): number[] {
  const sorted = values.toSorted((a, b) => a - b);
  const ranks = values.map((value) => (sorted.indexOf(value) + sorted.lastIndexOf(value)) / 2);
  const centre = mean(ranks) ?? 0;
  return ranks.map((rank) => rank - centre);
}

const dot = (a: readonly number[], b: readonly number[]) => sum(a.map((x, i) => x * (b[i] ?? 0)));

/** The values of A, each with the value of B `lagDays` later. */
export const pairsOf = (a: ValuesByDay, b: ValuesByDay, lagDays: number) =>
  [...a].flatMap(([day, x]) => {
    const y = b.get(addDays(day, lagDays));
    return y === undefined ? [] : [{ x, y }];
  });

function atLag(a: ValuesByDay, b: ValuesByDay, lagDays: number): Correlation | null {
  const pairs = pairsOf(a, b, lagDays);
  const sampleSize = pairs.length;
  const xs = centredRanks(pairs.map(({ x }) => x));
  const ys = centredRanks(pairs.map(({ y }) => y));
  const spread = Math.sqrt(dot(xs, xs) * dot(ys, ys));
  if (sampleSize < CORRELATION_MIN_OVERLAP_DAYS || spread === 0) return null;
  const confidence = sampleSize >= 60 ? 'high' : sampleSize >= 30 ? 'medium' : 'low';
  return { rho: roundTo(dot(xs, ys) / spread, 2), lagDays, sampleSize, confidence };
}

/** How two daily series move together, at the lag that fits best. Null without enough overlap. */
export function correlate(a: ValuesByDay, b: ValuesByDay): Correlation | null {
  const score = ({ rho, lagDays }: Correlation) => Math.abs(rho) - (lagDays ? LAG_PENALTY : 0);
  return (
    CORRELATION_LAGS.flatMap((lag) => (lag ? [lag, -lag] : [0]))
      .flatMap((lag) => atLag(a, b, lag) ?? [])
      .sort((x, y) => score(y) - score(x))[0] ?? null
  );
}

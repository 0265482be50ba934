/*
 * Turns the daily series of a client into the results of correlation and trend analyses. Every
 * pair of series is correlated once, put in the order in which one leads the other, and sorted by
 * strength. The list of correlations keeps all findings, while insights take only those above a
 * threshold and add what a sentence about them needs. Trends merely reshape the series.
 */
import { correlationStrengthBand } from '@shared/analytics/correlation-strength';
import type { CORRELATION_INSIGHT_KEYS } from '@shared/analytics/job-results';
import { mean, roundTo } from '@shared/core/numbers';
import { CORRELATION_EXCLUDED_PAIRS, CORRELATION_MIN_ABS_RHO } from '@shared/insights/correlations';
import type { ClientSeries } from './client-series';
import { type Correlation, correlate, pairsOf } from './correlate';

/** B follows A, or they move on the same day. */
interface Finding extends Correlation {
  readonly a: ClientSeries;
  readonly b: ClientSeries;
}

type InsightKey = (typeof CORRELATION_INSIGHT_KEYS)[number];

/** Pairs with a sentence of their own, in which the second follows the first. */
const KNOWN_PAIRS: readonly (readonly [InsightKey, RegExp, RegExp])[] = [
  ['surveyVolume', /\.(mood|energy_level|motivation|stress_level)$/, /^workout\.volume$/],
  ['sleepRpe', /\.sleep_(hours|asleep_min)$/, /^workout\.rpe$/],
  ['restingHrLoad', /^workout\.(sessions|volume|sets)$/, /\.resting_hr_bpm$/],
  ['hrvVolume', /^workout\.volume$/, /\.hrv_/],
  ['stepsCalories', /\.steps$/, /^nutrition\.calories$/],
];

/**
 * Order counts: the key is found only if A fits the first pattern and B the second.
 */
const keyOf = (a: ClientSeries, b: ClientSeries) =>
  KNOWN_PAIRS.find(([, first, second]) => first.test(a.metricKey) && second.test(b.metricKey))?.[0];

/**
 * Gives one finding or none, as an array so that the caller can flatten it.
 */
function find(a: ClientSeries, b: ClientSeries): Finding[] {
  const isExcluded = CORRELATION_EXCLUDED_PAIRS.some(
    (pair) => pair.includes(a.metricKey) && pair.includes(b.metricKey),
  );
  const found = isExcluded ? null : correlate(a.days, b.days);
  if (!found) return [];
  // A negative lag means that B leads, so the two swap places and the lag turns positive. On the
  // same day neither leads, and they swap only if that makes a known pair: volume and mood become
  // mood and volume, which has the key surveyVolume.
  const isReversed = found.lagDays < 0 || (found.lagDays === 0 && keyOf(b, a));
  return [
    isReversed ? { ...found, lagDays: Math.abs(found.lagDays), a: b, b: a } : { ...found, a, b },
  ];
}

/** By how many percent B differs between the days with the higher and the lower half of A. */
function percentApart({ a, b, lagDays }: Finding): number {
  // Sorting by the value of A puts the days with little of it first; from there on only B matters.
  const values = pairsOf(a.days, b.days, lagDays)
    .sort((one, other) => one.x - other.x)
    .map(({ y }) => y);
  // With an odd number of pairs the middle one is in neither half: of 9, the first 4 are compared
  // with the last 4.
  const half = Math.floor(values.length / 2);
  const [low, high] = [mean(values.slice(0, half)), mean(values.slice(-half))];
  // Means of 50 and 60 are 20 percent apart. The sign is dropped, as the variant tells the
  // direction. A missing or zero mean gives 0, which also avoids dividing by zero.
  return low && high ? roundTo(Math.abs(high / low - 1) * 100) : 0;
}

const refOf = ({ metricKey, label }: ClientSeries) => ({ key: metricKey, fallback: label });

const figuresOf = ({ rho, lagDays }: Finding) => ({
  coefficient: rho,
  strength: correlationStrengthBand(rho),
  lagDays,
});

export function correlationAnalysis(series: readonly ClientSeries[]) {
  // Starting after the current index meets each pair once and never sets a series against itself.
  const findings = series
    .flatMap((a, index) => series.slice(index + 1).flatMap((b) => find(a, b)))
    .sort((x, y) => Math.abs(y.rho) - Math.abs(x.rho));
  return {
    correlations: findings.map((finding) => ({
      ...figuresOf(finding),
      metricKeyA: finding.a.metricKey,
      metricKeyB: finding.b.metricKey,
      labelA: finding.a.label,
      labelB: finding.b.label,
      confidence: finding.confidence,
      dataPoints: finding.sampleSize,
    })),
    insights: findings
      .filter(({ rho }) => Math.abs(rho) >= CORRELATION_MIN_ABS_RHO)
      .map((finding) => {
        // A and B are already in leading order here, so the key, the percentage and the references
        // agree on which comes first.
        const { a, b, rho, sampleSize } = finding;
        return {
          ...figuresOf(finding),
          key: keyOf(a, b) ?? 'generic',
          variant: rho < 0 ? 'negative' : 'positive',
          params: { r: rho, points: sampleSize, pct: percentApart(finding) },
          metricRefs: { metric: refOf(a), metricA: refOf(a), metricB: refOf(b) },
        };
      }),
  };
}

/**
 * The days are a Map, which JSON would write as an empty object, so they become plain buckets
 * keyed by day.
 */
export const trendAnalysis = (series: readonly ClientSeries[]) => ({
  series: series.map(({ days, ...metric }) => ({ ...metric, buckets: Object.fromEntries(days) })),
});

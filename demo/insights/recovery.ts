/*
 * Scores each day's recovery from three daily readings, every one judged against the client's own
 * band, and wraps the result in a payload beside the sleep and wearable blocks. `recoverySeries`
 * loads the three inputs once and hands them to `recoveryDay` for each day; `recoveryInsights`
 * takes the last of those days as today and derives the basis from it. When the vitals or the
 * sleep grant is missing, the series is empty, today is null and the basis is 'insufficient'.
 */
import { KENNZAHLEN } from '@shared/analytics/kennzahlen';
import { clamp, sum } from '@shared/core/numbers';
import {
  ERHOLUNG_REASON_NEEDS_NIGHTS,
  ERHOLUNG_REASON_NEEDS_WEARABLE,
  ERHOLUNG_STATE_CALIBRATING,
  type ErholungDay,
  type InsightsErholungPayload,
} from '@shared/insights/recovery';
import { METRIC_BAND_RULE, metricBandAt, metricBandPlacement } from '@shared/metrics/band';
import { sleepBlock } from './sleep';
import { wearableBlock } from './strain';
import type { ByDay, Subject } from './subject';

const HRV_KEY = 'hrv_rmssd_ms';
const MIN_NIGHTS = METRIC_BAND_RULE.minValues;

/** A reading at the client's median scores `usual`; each band width away from it moves by `step`. */
const POINTS = { usual: 65, step: 25 };

const INPUTS = [
  { key: HRV_KEY, weight: 0.4, direction: 1 },
  { key: 'resting_hr_bpm', weight: 0.3, direction: -1 },
  { key: 'sleep_asleep_min', weight: 0.3, direction: 1 },
] as const;

type Input = (typeof INPUTS)[number] & { readonly values: ByDay };

function recoveryDay(inputs: readonly Input[], day: string): ErholungDay {
  const banded = inputs.map((input) => ({
    ...input,
    value: input.values.get(day),
    band: metricBandAt(input.values, day),
  }));
  // Only an input with both a reading that day and a band centre brings its weight. The rest is
  // shared out among those: without a sleep reading, 0.4 and 0.3 add up to 0.7 and count as about
  // 0.57 and 0.43.
  const totalWeight = sum(
    banded.map(({ value, band, weight }) =>
      value !== undefined && band.centre !== null ? weight : 0,
    ),
  );
  const contributors = banded.flatMap(({ key, value, band, direction, ...input }) => {
    if (value === undefined) return [];
    const [reference, lower, upper] = [band.centre ?? 0, band.lower ?? 0, band.upper ?? 0];
    // Can't divide by zero: a centre here means this input's own weight is already in the total.
    const weight = band.centre === null ? 0 : input.weight / totalWeight;
    // A resting pulse of 50 against a median of 54 and a band from 50 to 58 gives 65 + 25 * -1 *
    // -4 / 8 = 77.5. The `|| 1` keeps a band of no width from dividing by zero.
    const points =
      POINTS.usual + (POINTS.step * direction * (value - reference)) / (upper - lower || 1);
    return {
      key,
      value,
      reference,
      reference_kind: 'median',
      weight,
      contribution: weight * clamp(points, 0, 100),
      state: metricBandPlacement(value, band) ?? ERHOLUNG_STATE_CALIBRATING,
      values_used: band.valuesUsed,
      band_lower: lower,
      band_upper: upper,
    };
  });
  // The best covered input decides, so one input with enough nights brings `nights_needed` to 0.
  const nights = Math.max(...banded.map(({ band }) => band.valuesUsed));
  const basis = { day, nights, nights_needed: Math.max(0, MIN_NIGHTS - nights), contributors };
  if (totalWeight > 0)
    return {
      ...basis,
      reason: 'ok',
      score: Math.round(sum(contributors.map(({ contribution }) => contribution))),
    };
  // Reached only when no input had both a reading and a centre. No data at all is told apart
  // first, then too short a history; 'no_reading' remains when the history is long enough.
  if (inputs.every(({ values }) => values.size === 0))
    return { ...basis, reason: ERHOLUNG_REASON_NEEDS_WEARABLE, score: null };
  return {
    ...basis,
    reason: nights < MIN_NIGHTS ? ERHOLUNG_REASON_NEEDS_NIGHTS : 'no_reading',
    score: null,
  };
}

export const missingForRecovery = (subject: Subject): string[] =>
  subject.missing('vitals', 'sleep');

/** The last so many days, oldest first; none without both grants. */
export function recoverySeries(subject: Subject, days: number): ErholungDay[] {
  if (missingForRecovery(subject).length > 0) return [];
  const inputs = INPUTS.map((input) => ({ ...input, values: subject.daily(input.key) }));
  return subject.lastDays(days).map((day) => recoveryDay(inputs, day));
}

function basisOf(subject: Subject, today: ErholungDay | null): string {
  if (!today || today.score === null) return 'insufficient';
  const { basis_window_days, basis_min_days } = KENNZAHLEN.erholung.constants;
  const hrv = subject.daily(HRV_KEY);
  // Counts the days with an HRV reading in the window that ends today.
  const days = subject.lastDays(basis_window_days).filter((day) => hrv.has(day));
  return days.length < basis_min_days ? 'rhr_and_sleep' : 'hrv_and_rhr';
}

export function recoveryInsights(subject: Subject, days: number): InsightsErholungPayload {
  const missing = missingForRecovery(subject);
  const series = recoverySeries(subject, days);
  const today = series.at(-1) ?? null;
  return {
    today,
    series,
    days,
    min_nights: MIN_NIGHTS,
    formula_version: 1,
    hrv_key: HRV_KEY,
    sleep_goal_minutes: null,
    subject_timezone: subject.zone,
    withheld: missing.length > 0,
    missing_consent: missing,
    recovery_basis: basisOf(subject, today),
    sleep: missing.includes('sleep') ? null : sleepBlock(subject),
    wearable: missing.includes('vitals') ? { withheld: true } : wearableBlock(subject),
  };
}

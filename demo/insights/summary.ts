/*
 * Assembles the summary from three independent parts: a diary strip of 14 days, the personal
 * records and the correlations between pairs of metrics. `insightsSummary` runs each part on the
 * same subject and calls `recentRecords` twice, to split records with an equipment variant from
 * those without. The list of correlated keys serves both the request for the series and the check
 * for withheld metrics, so the flag speaks of the same metrics as the pairs.
 */
import { groupBy } from '@shared/core/group-by';
import { finiteOrNull } from '@shared/core/numbers';
import {
  CORRELATION_MIN_ABS_RHO,
  CORRELATION_WINDOW_DAYS,
  type CorrelationRow,
} from '@shared/insights/correlations';
import type { InsightsSummary, RecentPR } from '@shared/insights/summary';
import { epley1RM } from '@shared/training/personal-records';
import { clientSeries, withheldMetrics } from '../analytics/client-series';
import { correlate } from '../analytics/correlate';
import { meanOf } from './figures';
import { diaryDays } from './nutrition';
import type { Subject } from './subject';

const STRIP_DAYS = 14;

/** In lexicographic order, as the keys of a pair are stored. */
const CORRELATED_KEYS = [
  'health.hrv_rmssd_ms',
  'health.resting_hr_bpm',
  'health.sleep_asleep_min',
  'health.steps',
  'nutrition.calories',
  'workout.volume',
];

function adherenceStrip(subject: Subject): InsightsSummary['adherence'] {
  const diary = diaryDays(subject, subject.lastDays(STRIP_DAYS));
  // Without a single logged day the whole strip is null, not a row of empty days.
  if (!diary.some(({ isLogged }) => isLogged)) return null;
  // The running day is shown, but would pull the means down.
  const finished = diary.slice(0, -1);
  return {
    days: diary.map(({ day, calories, protein }) => ({
      day,
      target_calories: calories.target,
      actual_calories: calories.actual,
      adherence_pct_calories: calories.pct,
      target_protein_g: protein.target,
      actual_protein_g: protein.actual,
      adherence_pct_protein: protein.pct,
    })),
    avg_pct_calories: meanOf(finished.map(({ calories }) => calories.pct)),
    avg_pct_protein: meanOf(finished.map(({ protein }) => protein.pct)),
  };
}

function recentRecords(subject: Subject, onMachine: boolean): RecentPR[] {
  return subject
    .rows('client_personal_records')
    .filter((row) => Boolean(row.equipment_variant_id) === onMachine)
    .map((row) => {
      // A weight or a repetition count that is missing or 0 leaves the estimate null, but the
      // record is still listed.
      const [kg, reps] = [finiteOrNull(row.max_weight_kg), finiteOrNull(row.reps_at_max)];
      return {
        id: row.id,
        achieved_at: String(row.achieved_at),
        exercise_id: String(row.exercise_id),
        max_weight_kg: kg,
        reps_at_max: reps,
        estimated_one_rep_max: kg && reps ? epley1RM(kg, reps) : null,
      };
    })
    .sort((a, b) => b.achieved_at.localeCompare(a.achieved_at));
}

/** The strongest first, each beside the same pair in the window before. */
function correlations(subject: Subject): CorrelationRow[] {
  const [start = ''] = subject.lastDays(CORRELATION_WINDOW_DAYS);
  // Twice the window is fetched, so that one request covers both the current window and the one
  // before it.
  const request = { metricKeys: CORRELATED_KEYS, rangeDays: 2 * CORRELATION_WINDOW_DAYS };
  const series = clientSeries(subject.parts, subject.caller, subject.id, request).map(
    ({ metricKey, days }) => {
      // Day keys compare as text, and `start` itself belongs to the current window. If a side has
      // no days, its group is undefined and `new Map` makes it empty.
      const windows = groupBy(days, ([day]) => day >= start);
      return {
        key: metricKey,
        current: new Map(windows.get(true)),
        before: new Map(windows.get(false)),
      };
    },
  );
  // Each series is paired only with those after it, so no pair appears twice or with itself: six
  // series make 15 pairs. The order of the series also decides which key comes first in the pair's
  // id.
  return series
    .flatMap((a, index) => series.slice(index + 1).map((b) => [a, b] as const))
    .flatMap(([a, b]) => {
      const found = correlate(a.current, b.current);
      // The threshold ignores the sign, so a strong negative relation is kept.
      if (!found || Math.abs(found.rho) < CORRELATION_MIN_ABS_RHO) return [];
      // The earlier window needn't reach the threshold. Its sign sets the stability: 0.4 before
      // and 0.5 now is 'stable', -0.4 before and 0.5 now is 'changing', and so is exactly 0
      // before. Without an earlier result the pair is 'new'.
      const previous = correlate(a.before, b.before)?.rho ?? null;
      return {
        id: `${a.key}:${b.key}`,
        metric_a_key: a.key,
        metric_b_key: b.key,
        rho: found.rho,
        coefficient: found.rho,
        prev_rho: previous,
        lag_days: found.lagDays,
        sample_size: found.sampleSize,
        window_days: CORRELATION_WINDOW_DAYS,
        confidence: found.confidence,
        stability: previous === null ? 'new' : previous * found.rho > 0 ? 'stable' : 'changing',
      };
    })
    .sort((a, b) => Math.abs(b.rho) - Math.abs(a.rho));
}

export const insightsSummary = (subject: Subject): InsightsSummary => ({
  adherence: adherenceStrip(subject),
  recent_prs: recentRecords(subject, false),
  recent_pr_machines: recentRecords(subject, true),
  top_correlations: correlations(subject),
  correlations_withheld:
    withheldMetrics(subject.parts, subject.caller, subject.id, CORRELATED_KEYS).length > 0,
});

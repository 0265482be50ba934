/*
 * Derives the training insights of a window: adherence to prescribed loads, rests and effort,
 * estimated maxima, skipped days, volume by muscle and new records. `trainingInsights` fetches the
 * working sets once, oldest first, and gives most helpers those within the window; `records` gets
 * the entire history, as it needs the earlier bests. `skips` works from the schedule instead of
 * the sets. The helpers keep the order of the sets, and the trends and records depend on it.
 */
import type { AdherenceWindow } from '@shared/analytics/adherence-window';
import { groupBy } from '@shared/core/group-by';
import { finiteOrNull, percentOf } from '@shared/core/numbers';
import { addDays, daysBetween, isoWeekday } from '@shared/days/civil-day';
import {
  type E1RMTrend,
  type InsightsTrainingPayload,
  type PREntry,
  PRESCRIPTION_REPS_BAND,
  PRESCRIPTION_WEIGHT_BAND,
} from '@shared/insights/training';
import { epley1RM } from '@shared/training/personal-records';
import { mainMuscleGroup } from '../training/main-muscle';
import {
  dailyMeans,
  ISO_WEEKDAYS,
  known,
  meanOf,
  medianOf,
  minus,
  NO_NOTE,
  share,
  trendOf,
} from './figures';
import type { Subject } from './subject';
import { completedSessions, trainingSchedule, type WorkingSet, workingSets } from './training-log';

const TREND_SESSIONS = 3;
const PLATEAU = { weeks: 4, kgPerWeek: 0.1 };
const GRINDER_RPE = 9;

type Sets = readonly WorkingSet[];

/**
 * The name comes from the first set of the exercise in the list, so a later renaming doesn't show.
 */
const byExercise = (sets: Sets) =>
  [...groupBy(sets, (set) => set.exercise_id)].map(([exercise_id, own]) => ({
    names: { exercise_id, exercise_name: own[0]?.exercise_name ?? '' },
    own,
  }));

function prescription(sets: Sets): InsightsTrainingPayload['prescription'] {
  // Drift in percent of the planned weight: 105 kg for a planned 100 gives 5. Weights and
  // repetitions are filtered separately, so each has its own basis count.
  const weights = known(sets.map((set) => share(minus(set.kg, set.plannedKg), set.plannedKg)));
  const reps = known(sets.map((set) => minus(set.reps, set.plannedReps)));
  const inBand = (drifts: number[], band: number) =>
    percentOf(drifts.filter((drift) => Math.abs(drift) <= band).length, drifts.length);
  // The constant is a fraction while the drifts are percentages.
  const band = PRESCRIPTION_WEIGHT_BAND * 100;
  // The mean keeps the signs, so drifts of 10 and -10 cancel out to 'on_plan', although the share
  // in band judges each set by itself.
  const drift = meanOf(weights);
  const direction = (by: number) => (Math.abs(by) <= band ? 'on_plan' : by > 0 ? 'over' : 'under');
  return {
    weight_in_band_pct: inBand(weights, band),
    weight_basis_sets: weights.length,
    reps_in_band_pct: inBand(reps, PRESCRIPTION_REPS_BAND),
    reps_basis_sets: reps.length,
    weight_drift_pct: drift,
    reps_drift: meanOf(reps),
    drift_direction: drift === null ? '' : direction(drift),
  };
}

function rest(all: Sets): InsightsTrainingPayload['rest'] {
  // Sets without a measured rest go before the numbering below, so the gaps close up: the first
  // and third set of a session become neighbours if the second has no rest.
  const sets = all.filter((set) => set.rest !== null);
  // The trend line runs over days, so each set of a session counts as one.
  const withinSessions = known(
    [...groupBy(sets, (set) => set.sessionId).values()].map((own) =>
      trendOf(own.map((set, index) => ({ day: addDays(set.day, index), value: set.rest ?? 0 }))),
    ),
  );
  const days = dailyMeans(sets, (set) => set.rest);
  return {
    creep: {
      within_session_sec_per_set: meanOf(withinSessions),
      sessions_fitted: withinSessions.length,
      across_window_sec_per_day: trendOf(days),
      days_fitted: days.length,
    },
    by_exercise: byExercise(sets).map(({ names, own }) => ({
      ...names,
      sample_count: own.length,
      avg_seconds: meanOf(own.map((set) => set.rest)),
      median_seconds: medianOf(own.map((set) => set.rest)),
      avg_prescribed_seconds: meanOf(own.map((set) => set.plannedRest)),
      avg_delta_seconds: meanOf(own.map((set) => minus(set.rest, set.plannedRest))),
    })),
  };
}

/**
 * Expects sets that have an RPE gap, as both callers pass; otherwise the averages would cover
 * different sets and `sample_count` would be too high.
 */
function effortGap(sets: Sets) {
  const days = dailyMeans(sets, (set) => set.rpeGap);
  return {
    sample_count: sets.length,
    avg_prescribed_rpe: meanOf(sets.map((set) => set.plannedRpe)),
    avg_reported_rpe: meanOf(sets.map((set) => set.rpe)),
    avg_gap: meanOf(sets.map((set) => set.rpeGap)),
    trend_per_day: trendOf(days),
    days_fitted: days.length,
  };
}

/**
 * 0 stands for no estimate. That makes the function usable as a filter, and such a set can't win a
 * maximum or become a record.
 */
const e1rmOf = ({ kg, reps }: WorkingSet): number => (kg && reps ? epley1RM(kg, reps) : 0);

function maximumTrend(sets: Sets): Omit<E1RMTrend, 'exercise_id' | 'exercise_name'> {
  // One point a day, the best set of it, so lighter sets on the same day don't pull the trend
  // down. `sets` must not be empty, or the maximum further down would be -Infinity.
  const series = [...groupBy(sets, ({ day }) => day)].map(([day, own]) => ({
    day,
    value: Math.max(...own.map(e1rmOf)),
  }));
  const values = series.map(({ value }) => value);
  const slope = trendOf(series, 7);
  // Whole weeks between the first and last training day: 27 days make 3 and are too short for a
  // plateau, 28 make 4.
  const weeks = Math.floor(daysBetween(series[0]?.day ?? '', series.at(-1)?.day ?? '') / 7);
  const isShort = slope === null || weeks < PLATEAU.weeks;
  // The slope counts in both directions, so a loss of 0.5 kg a week is 'still_changing', not a
  // plateau.
  const fired = !isShort && Math.abs(slope) < PLATEAU.kgPerWeek;
  return {
    points: values.map((e1rm) => ({ e1rm })),
    first_e1rm: values[0] ?? null,
    last_e1rm: values.at(-1) ?? null,
    best_e1rm: Math.max(...values),
    slope_per_week: slope,
    plateau: {
      fired,
      weeks_covered: weeks,
      not_fired_reason: fired ? null : isShort ? 'too_short' : 'still_changing',
    },
  };
}

/** The sets that beat every earlier one of their exercise, newest first. */
function records(sets: Sets): PREntry[] {
  // Filled while the sets are walked through, which is why they have to be oldest first and are
  // reversed only at the end.
  const best = new Map<string, number>();
  return sets
    .flatMap((set) => {
      const { day, exercise_id, exercise_name, kg, reps, rpe } = set;
      const [e1rm, before] = [e1rmOf(set), best.get(exercise_id)];
      // Equalling the best is no record, and neither is a set without an estimate.
      if (e1rm <= (before ?? 0)) return [];
      best.set(exercise_id, e1rm);
      // The first estimate of an exercise only sets the mark to beat: 100, 105, 105 and 110 give
      // two records, 105 and 110.
      if (before === undefined) return [];
      const quality = rpe === null ? '' : rpe >= GRINDER_RPE ? 'grinder' : 'clean';
      return { day, exercise_id, exercise_name, weight_kg: kg, reps, e1rm, quality };
    })
    .reverse();
}

function skips(subject: Subject, window: AdherenceWindow): InsightsTrainingPayload['skips'] {
  const { planned, byPlanDay, grade } = trainingSchedule(subject, window.countableDays);
  const { scheduled, completed } = grade(planned);
  // A bucket without planned days is left out. Without `done`, any training on a day counts; the
  // buckets by plan day pass their own set, so a day can be completed overall and still missed
  // there.
  const bucket = (key: string, label: string, days: string[], done?: ReadonlySet<string>) =>
    days.length > 0 ? [{ key, label, ...grade(days, done) }] : [];
  return {
    overall_adherence_pct: percentOf(completed, scheduled),
    total_completed: completed,
    total_scheduled: scheduled,
    by_weekday: ISO_WEEKDAYS.flatMap((weekday) =>
      bucket(
        String(weekday),
        '',
        planned.filter((day) => isoWeekday(day) === weekday),
      ),
    ),
    by_plan_day: byPlanDay.flatMap(({ name, planned, done }) => bucket(name, name, planned, done)),
  };
}

function muscleVolume({ parts }: Subject, sets: Sets) {
  const groupOf = ({ exercise_id }: WorkingSet) =>
    mainMuscleGroup(parts.database.get('exercises', exercise_id));
  // Sets of an exercise without a main muscle group are left out, so the counts may add up to less
  // than all sets.
  return [...groupBy(sets, groupOf)]
    .flatMap(([group_id, own]) =>
      group_id ? { group_id, display_name: '', set_count: own.length } : [],
    )
    .sort((a, b) => b.set_count - a.set_count);
}

export function trainingInsights(
  subject: Subject,
  window: AdherenceWindow,
): InsightsTrainingPayload {
  // Days are compared as text, and both ends of the window are included.
  const inWindow = ({ day }: { day: string }) => day >= window.start && day <= window.end;
  const history = workingSets(subject);
  const sets = history.filter(inWindow);
  // A set needs both a planned and a reported RPE to take part in the effort figures.
  const rated = sets.filter((set) => set.rpeGap !== null);
  const sessions = completedSessions(subject).filter(inWindow);
  // One value per day goes into both the average and the trend, so a day with two sessions weighs
  // no more than a day with one.
  const durations = dailyMeans(sessions, (session) => finiteOrNull(session.duration_minutes));
  // Records are found in the full history and cut to the window afterwards. Cutting first would
  // make the first set in the window the mark to beat and report sets that fall short of older
  // bests.
  return {
    needs_sessions: Math.max(0, TREND_SESSIONS - sessions.length),
    prescription: prescription(sets),
    rest: rest(sets),
    rpe: {
      overall: effortGap(rated),
      by_exercise: byExercise(rated).map(({ names, own }) => ({ ...names, ...effortGap(own) })),
    },
    e1rm: byExercise(sets.filter(e1rmOf)).map(({ names, own }) => ({
      ...names,
      ...maximumTrend(own),
    })),
    e1rm_filter: NO_NOTE,
    density: {
      active_minutes_basis: durations.length > 0 ? 'duration' : '',
      avg_active_minutes: meanOf(durations.map(({ value }) => value)),
      duration_drift_min_per_week: trendOf(durations, 7),
      days_fitted: durations.length,
    },
    skips: skips(subject, window),
    muscle_volume: muscleVolume(subject, sets),
    pr_feed: records(history).filter(inWindow),
  };
}

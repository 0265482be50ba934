/*
 * Compares what a client logged with the targets for each day, finds gaps in the logging, and
 * follows body weight towards a goal. The diary holds one record for each day asked for, and hit
 * rates, weekday cells and gaps are all condensed from it without reading the rows again. Weight
 * takes its own path from the daily measurements and joins the payload only if no consent for the
 * body category is missing.
 */
import type { AdherenceWindow } from '@shared/analytics/adherence-window';
import { excusedDays } from '@shared/contracts/day-overrides';
import { groupBy } from '@shared/core/group-by';
import { finiteOrNull, percentOf, sum } from '@shared/core/numbers';
import { addDays, dateOnly, daysBetween, isoWeekday } from '@shared/days/civil-day';
import { isOnPace } from '@shared/goals/pace';
import { parseLinkedKeys } from '@shared/goals/progress';
import type {
  InsightsNutritionPayload,
  LoggingGap,
  WeekdayCell,
  WeightInsight,
} from '@shared/insights/nutrition';
import { allKeysFor } from '@shared/metrics/keys';
import { NUTRITION_TARGET_BAND, nutritionBandSide } from '@shared/nutrition/nutrition-band';
import { makeNutritionTargetResolver } from '@shared/nutrition/nutrition-day';
import { ISO_WEEKDAYS, meanOf, share, trendOf } from './figures';
import type { Subject } from './subject';

const SMOOTHING_DAYS = 7;

/** Each day's intake beside its target. What no entry of a day tells is unknown, which is not 0. */
export function diaryDays(subject: Subject, days: readonly string[]) {
  const entries = groupBy(subject.rows('nutrition_entries'), (row) => dateOnly(row.entry_date));
  const plans = subject.rows('nutrition_plans');
  const overrides = subject.rows('day_overrides').filter(({ feature }) => feature === 'nutrition');
  const activeEnergy = subject.daily('active_energy_kcal');
  const nutrient = (key: 'calories' | 'protein_g') => {
    const targetOn = makeNutritionTargetResolver(plans, key, overrides, activeEnergy);
    return (day: string) => {
      // Entries that lack this nutrient are skipped, so 500 and a blank add up to 500. If all are
      // blank, or the day has no entry, the intake is null instead of 0.
      const amounts = entries.get(day)?.flatMap((entry) => finiteOrNull(entry[key]) ?? []);
      const [actual, target] = [amounts?.length ? sum(amounts) : null, targetOn(day)];
      return {
        actual,
        target,
        pct: share(actual, target),
        side: nutritionBandSide(actual, target),
      };
    };
  };
  const [calories, protein] = [nutrient('calories'), nutrient('protein_g')];
  const excused = excusedDays(subject.exceptions(days), 'nutrition');
  // An excused day without entries is neither logged nor missing, so it opens no gap.
  return days.map((day) => ({
    day,
    isLogged: entries.has(day),
    isMissing: !entries.has(day) && !excused.has(day),
    calories: calories(day),
    protein: protein(day),
  }));
}

type Diary = ReturnType<typeof diaryDays>;

/**
 * Days without a side stay out of the basis. Of 10 days with 8 sides, 6 of them within the band,
 * the rate is 6 of 8, or 75 percent.
 */
function hits(diary: Diary, nutrient: 'calories' | 'protein') {
  const sides = diary.flatMap((day) => day[nutrient].side ?? []);
  const hit = sides.filter((side) => side === 'within').length;
  return { hit, basis: sides.length, pct: percentOf(hit, sides.length) };
}

/**
 * total_days counts every such weekday in the diary and basis_days only those that could be
 * judged, so the two can differ.
 */
export function weekdayCell(diary: Diary, weekday: number): WeekdayCell {
  const days = diary.filter(({ day }) => isoWeekday(day) === weekday);
  const { hit, basis, pct } = hits(days, 'calories');
  return {
    weekday,
    basis_days: basis,
    hit_days: hit,
    hit_rate_pct: pct,
    logged_days: days.filter(({ isLogged }) => isLogged).length,
    total_days: days.length,
    avg_vs_target_pct: meanOf(days.map(({ calories }) => calories.pct)),
  };
}

function loggingGaps(diary: Diary): LoggingGap[] {
  const gaps: LoggingGap[] = [];
  for (const { day } of diary.filter(({ isMissing }) => isMissing)) {
    // Extends the last gap if it ended the day before, by taking it out and putting back a longer
    // one. Missing days 3, 4 and 7 give one gap of 2 days and one of 1. This relies on the diary
    // running from oldest to newest.
    const open = gaps.at(-1)?.end === addDays(day, -1) ? gaps.pop() : undefined;
    gaps.push({ start: open?.start ?? day, end: day, days: (open?.days ?? 0) + 1 });
  }
  return gaps;
}

function weightInsight(subject: Subject, { start, end }: AdherenceWindow): WeightInsight {
  // Kept uncut, because smoothing the first days of the window needs weights from before its
  // start.
  const all = [...subject.daily('body_weight')].map(([day, value]) => ({ day, value }));
  const points = all.filter(({ day }) => day >= start && day <= end);
  const smoothed = points.map(({ day, value }) => {
    // Covers the day itself and the six before it. Days without a weight are not filled in, so the
    // mean is over the weights there are.
    const week = all.filter(
      (other) => other.day <= day && daysBetween(other.day, day) < SMOOTHING_DAYS,
    );
    return { day, value: meanOf(week.map((point) => point.value)) ?? value };
  });
  const goal = subject
    .rows('client_goals')
    .find(
      (row) =>
        row.status === 'active' &&
        parseLinkedKeys(row.linked_metric_keys).some((key) =>
          allKeysFor('body_weight').includes(key),
        ),
    );
  const [target, deadline, last] = [
    finiteOrNull(goal?.target_value),
    dateOnly(goal?.deadline),
    points.at(-1),
  ];
  // The daily slope times 7, taken from the raw points and not the smoothed ones: -0.1 a day
  // becomes -0.7 a week. Fewer than three points give null.
  const observed = trendOf(points, 7);
  // The deadline must lie after the last weight, which also keeps the division below from having 0
  // days as its divisor.
  const isAhead = target !== null && deadline !== null && last !== undefined && deadline > last.day;
  // From 80 to a target of 78 with 28 days left, the required pace is 7 * -2 / 28 = -0.5 a week.
  return {
    points,
    smoothed,
    trend_per_week: observed,
    goal: {
      basis: goal ? 'goal' : 'none',
      target_value: target,
      deadline,
      required_per_week: isAhead
        ? (7 * (target - last.value)) / daysBetween(last.day, deadline)
        : null,
      observed_per_week: observed,
      on_pace:
        isAhead && observed !== null
          ? isOnPace(
              points.map(({ day, value }) => ({ date: day, value })),
              target,
              deadline,
            )
          : null,
    },
  };
}

export function nutritionInsights(
  subject: Subject,
  window: AdherenceWindow,
): InsightsNutritionPayload {
  const diary = diaryDays(subject, window.countableDays);
  const protein = hits(diary, 'protein');
  const gaps = loggingGaps(diary);
  const isShared = subject.missing('body').length === 0;
  // The current gap counts only if it reaches the diary's last day; otherwise it is 0. The 0
  // inside Math.max covers a diary without gaps, where the result would be -Infinity. Without
  // consent the weight key is left out entirely, not set to null.
  return {
    band: NUTRITION_TARGET_BAND,
    body_consent: isShared ? 'granted' : 'not_granted',
    weekday: {
      cells: ISO_WEEKDAYS.map((weekday) => weekdayCell(diary, weekday)),
      protein_hit_rate_pct: protein.pct,
      protein_hit_days: protein.hit,
      protein_basis_days: protein.basis,
      calories_hit_rate_pct: hits(diary, 'calories').pct,
      current_gap_days: gaps.find(({ end }) => end === diary.at(-1)?.day)?.days ?? 0,
      longest_gap_days: Math.max(0, ...gaps.map(({ days }) => days)),
      logging_gaps: gaps,
    },
    ...(isShared && { weight: weightInsight(subject, window) }),
  };
}

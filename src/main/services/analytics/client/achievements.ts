/*
 * Picks the noteworthy events out of sections that are already computed, together with the
 * client's goals and milestones, and lists them newest first. Records, streaks and improvements
 * come from the sections, so those must be complete before `findAchievements` runs. Reached goals
 * and milestones come from the rows and are cut to the bundle's period here.
 */
import type { Achievement, ClientAnalytics } from '@shared/analytics/client-analytics';
import { roundTo } from '@shared/core/numbers';
import { instantMs } from '@shared/days/client-day';
import { dayTargetFor } from '@shared/goals/day-target';
import { isGoalInProgress, proximityOf } from '@shared/goals/progress';
import { metricUnitFor } from '@shared/metrics/catalogue';
import { BUNDLE_DAYS, type ClientData } from './client-data';
import { daysBefore, isoInstant } from './time-spans';

/** A lifter sets many records a month; they mustn't crowd out everything else. */
const RECORDS_SHOWN = 3;
const STREAK_FROM_DAYS = 7;

type Sections = Pick<ClientAnalytics, 'workout' | 'progress' | 'streaks'>;

/** Only a goal tells which way is better for a metric. */
function improvements({ goals }: Pick<ClientData, 'goals'>, { progress }: Sections): Achievement[] {
  // Completed or otherwise ended goals no longer say which way a metric should move.
  const running = goals.filter(isGoalInProgress);
  return progress.trends
    .filter(({ metricKey, trend, change, startValue, currentValue }) =>
      running.some((goal) => {
        const target = dayTargetFor(goal, metricKey, metricUnitFor(metricKey));
        // With a target of 80, going from 90 to 85 cuts the distance from 10 to 5 and counts.
        // Dropping to 68 makes it 12 and doesn't. A goal without a target for this metric never
        // counts.
        const isCloser =
          target !== null && Math.abs(currentValue - target) < Math.abs(startValue - target);
        const { direction } = proximityOf(goal);
        // A start of 0 is left out because no percentage can be taken of it. The change must also
        // go the goal's way, so overshooting counts only while it ends nearer than it began.
        return (
          trend !== 'stable' &&
          startValue !== 0 &&
          isCloser &&
          direction === (change > 0 ? 'increase' : 'decrease')
        );
      }),
    )
    .map(({ metricKey, change, changePercent, lastUpdated }) => ({
      type: 'improvement',
      key: 'metricImproved',
      params: { metricKey, percent: roundTo(changePercent) },
      variant: change > 0 ? 'positive' : 'negative',
      date: lastUpdated,
    }));
}

function reachedGoals({
  goals,
  milestones,
  now,
}: Pick<ClientData, 'goals' | 'milestones' | 'now'>): Achievement[] {
  // A missing or unreadable instant becomes 1970, which the period filter below then drops.
  const dateOf = (instant: string | null | undefined) => isoInstant(instantMs(instant) ?? 0);
  const completed = goals
    .filter(({ status }) => status === 'completed')
    .map(
      ({ title, completed_at, updated_at }): Achievement => ({
        type: 'goal-completed',
        key: 'goalCompleted',
        params: { goal: title ?? '' },
        date: dateOf(completed_at ?? updated_at),
      }),
    );
  const passed = milestones
    .filter((milestone) => milestone.completed)
    .map(
      ({ description, updated_at }): Achievement => ({
        type: 'milestone',
        key: 'milestoneReached',
        params: { milestone: description ?? '' },
        date: dateOf(updated_at),
      }),
    );
  // The dates are compared as text, which works because `isoInstant` writes both sides in the same
  // form.
  const since = isoInstant(daysBefore(now, BUNDLE_DAYS));
  return [...completed, ...passed].filter(({ date }) => date >= since);
}

export function findAchievements(
  data: Pick<ClientData, 'goals' | 'milestones' | 'now'>,
  sections: Sections,
): Achievement[] {
  // Takes the first three in the order of `recentPRs` and doesn't sort them by weight or date
  // itself.
  const records = sections.workout.intensity.recentPRs.slice(0, RECORDS_SHOWN).map(
    ({ exercise, exerciseId, weight, reps, date }): Achievement => ({
      type: 'pr',
      key: 'personalRecord',
      params: { exercise, exerciseId, weightKg: weight, reps },
      date,
    }),
  );
  // A streak of exactly 7 counts. Without a last active date it is dated now and so sorts near the
  // top.
  const streaks = sections.streaks
    .filter(({ current }) => current >= STREAK_FROM_DAYS)
    .map(
      ({ type, current, lastActiveDate = isoInstant(data.now) }): Achievement => ({
        type: 'streak',
        key: 'streak',
        params: { streakType: type, count: current },
        date: lastActiveDate,
      }),
    );
  return [...records, ...streaks, ...reachedGoals(data), ...improvements(data, sections)].sort(
    (a, b) => b.date.localeCompare(a.date),
  );
}

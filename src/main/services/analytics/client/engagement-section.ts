/*
 * Turns the sampler's pillar and its current axes into the engagement figures, and adds an
 * activity check and a session trend from the client's data. Both arguments must describe the same
 * client and moment, or the score and the excuse would not belong together.
 */
import type { EngagementMetrics } from '@shared/analytics/client-analytics';
import { RIVEREZU_GRACE_DAYS, RIVEREZU_WINDOW_DAYS } from '@shared/analytics/riverezu';
import { excusedDays } from '@shared/contracts/day-overrides';
import { addDays, eachDay, utcMidnight } from '@shared/days/civil-day';
import type { ClientData } from './client-data';
import type { ConsistencySampler } from './consistency-sampler';
import { between, daysBefore } from './time-spans';
import { directionOf } from './trend-direction';

/** The consistency pillar in the bundle's shape, and whether sessions are getting more or fewer. */
export function calculateEngagementMetrics(
  data: ClientData,
  sampler: ConsistencySampler,
): EngagementMetrics {
  const { workoutSessions, completedSessions, workoutOverrides, now, today } = data;
  const { score, hasData, isNewAccount, weightUsed, weeks } = sampler.buildRiverezuPillar();
  const { workoutCompletion, progressTracking, goalAchievement, planAdherence } =
    sampler.riverezuAxesAt(now);
  const excused = excusedDays(workoutOverrides, 'workout');
  // The days run from a full window ago up to yesterday, so today never counts towards the grace
  // days. As ISO text, they also compare correctly with the diary and habit days below.
  const firstDay = addDays(today, -RIVEREZU_WINDOW_DAYS);
  const daysOn = eachDay(firstDay, addDays(today, -1)).filter((day) => !excused.has(day));
  const isActive =
    progressTracking > 0 ||
    [data.lastDiaryDay, data.lastHabitDay].some((day) => day !== null && day >= firstDay) ||
    between(completedSessions, daysBefore(now, RIVEREZU_WINDOW_DAYS)).length > 0;
  // Both weeks share this boundary: sessions since then are set against those of the seven days
  // before it.
  const weekAgo = daysBefore(now, 7);
  const recent = between(workoutSessions, weekAgo).length;
  const previous = between(workoutSessions, daysBefore(now, 14), weekAgo).length;
  // A missing score becomes 0, so only hasData tells it from an earned 0. A client without planned
  // workouts is excused only if something else shows activity.
  return {
    score: score ?? 0,
    hasData,
    isNewAccount,
    isExcused:
      excused.has(today) ||
      daysOn.length < RIVEREZU_GRACE_DAYS ||
      (workoutCompletion === null && isActive),
    weightUsed,
    trend: directionOf(recent, previous, 0.1),
    weeklyScores: weeks.map((week) => ({
      week: utcMidnight(week.weekStart).toISOString(),
      score: week.score,
    })),
    components: { workoutCompletion, progressTracking, goalAchievement, planAdherence },
  };
}

/*
 * Turns a client's goals and milestones into the counts, averages and rates of the goal
 * statistics. Running goals are first measured by standingOf, which gives either one standing or
 * an empty array, so that flatMap drops the goals that can't be measured; progress averages, pace
 * and the risk counts come from those standings alone. Milestones are judged through the goal they
 * belong to, and the categories group all goals, finished ones included. Everything is computed
 * from the rows and the day passed in.
 */
import type { GoalAnalytics } from '@shared/analytics/client-analytics';
import { groupBy } from '@shared/core/group-by';
import { mean, percentOf, roundTo } from '@shared/core/numbers';
import { dateOnly, daysBetween } from '@shared/days/civil-day';
import { isDailyGoal } from '@shared/goals/day-target';
import { normalizeGoalCategory } from '@shared/goals/goal-category';
import {
  goalStartDay,
  goalTimeProgress,
  hasPassed,
  isGoalAtRisk,
  isGoalInProgress,
  proximityOf,
  wholePercent,
} from '@shared/goals/progress';
import type { ClientData } from './client-data';

type Goal = ClientData['goals'][number];

const isCompleted = ({ status }: Goal): boolean => status === 'completed';

/** Nothing for a race, and for a goal that is locked or has never been measured. */
function standingOf(goal: Goal, today: string) {
  const proximity = proximityOf(goal);
  if (!proximity.hasRange) return [];
  // Capped so that a goal beyond its target can't lift the averages above 100.
  const percent = Math.min(100, wholePercent(proximity));
  const start = goalStartDay(goal);
  const time = goalTimeProgress({ start, deadline: goal.deadline, now: today });
  const isDaily = isDailyGoal(goal);
  // At least one week, or a goal that began today would divide by zero and a very young one would
  // show an inflated pace: 50 % after 3 days stays 50 a week, after 14 days it is 25.
  const weeks = Math.max(1, daysBetween(start ?? today, today) / 7);
  // A daily goal is at risk only once its time is over, as its value starts low each morning. It
  // is never due, so it can't count as on track either.
  return {
    percent,
    percentPerWeek: percent / weeks,
    isAtRisk: isDaily ? time.overdue : isGoalAtRisk(proximity, time),
    isDue: !isDaily && time.remainingDays !== null,
  };
}

/**
 * A finished goal counts as 100 whatever was measured last. One without a standing adds nothing,
 * where a 0 would pull its category down.
 */
const percentsOf = (goal: Goal, today: string): number[] =>
  isCompleted(goal) ? [100] : [standingOf(goal, today)].flat().map(({ percent }) => percent);

/**
 * Zero if the completion is dated before the start. A goal that lacks either day gives an empty
 * array and so stays out of the mean.
 */
function daysToComplete(goal: Goal) {
  const [start, end] = [goalStartDay(goal), dateOnly(goal.completed_at)];
  return start && end ? Math.max(0, daysBetween(start, end)) : [];
}

export function computeGoalAnalytics({
  goals,
  milestones,
  today,
}: Pick<ClientData, 'goals' | 'milestones' | 'today'>): GoalAnalytics {
  const [completed, running] = [goals.filter(isCompleted), goals.filter(isGoalInProgress)];
  const standings = running.flatMap((goal) => standingOf(goal, today));
  // Null if no running goal could be measured, which the result keeps apart from an average of 0.
  const average = mean(standings.map(({ percent }) => percent));
  const goalsAtRisk = standings.filter(({ isAtRisk }) => isAtRisk).length;
  // Ticked off, or reached by the goal's value: on the way down from 90 and now at 87, a milestone
  // at 88 is done and one at 84 isn't.
  const isDone = ({ completed, goal_id, target_value }: ClientData['milestones'][number]) =>
    completed || goals.some((goal) => goal.id === goal_id && hasPassed(goal, target_value));
  // The milestones of a goal that is finished or shelved can't be late any more.
  const open = milestones.filter(
    (milestone) => !isDone(milestone) && running.some(({ id }) => id === milestone.goal_id),
  );
  // Without a target date a milestone is read as due today, and so is upcoming.
  const overdue = open.filter(({ target_date }) => (dateOnly(target_date) ?? today) < today).length;
  // A category that can't be normalized keeps its own trimmed text; a blank one joins 'personal'.
  const byCategory = groupBy(
    goals,
    ({ category }) => normalizeGoalCategory(category) ?? (category?.trim() || 'personal'),
  );
  return {
    summary: {
      totalGoals: goals.length,
      inProgress: running.length,
      completed: completed.length,
      onHold: goals.filter(({ status }) => status === 'paused').length,
      completionRate: percentOf(completed.length, goals.length) ?? 0,
    },
    milestones: {
      total: milestones.length,
      completed: milestones.filter(isDone).length,
      upcoming: open.length - overdue,
      overdue,
    },
    progress: {
      goalsOnTrack: standings.filter(({ isAtRisk, isDue }) => isDue && !isAtRisk).length,
      goalsAtRisk,
      avgProgressPercent: average === null ? null : roundTo(average),
    },
    timing: {
      avgTimeToCompletion: roundTo(mean(completed.flatMap(daysToComplete)) ?? 0),
      avgProgressVelocity: roundTo(
        mean(standings.map(({ percentPerWeek }) => percentPerWeek)) ?? 0,
        1,
      ),
    },
    categories: [...byCategory]
      .map(([category, own]) => ({
        category,
        count: own.length,
        completed: own.filter(isCompleted).length,
        avgProgress: mean(own.flatMap((goal) => percentsOf(goal, today))),
      }))
      .sort((a, b) => b.count - a.count),
  };
}

import {
  isAssignedPlan,
  laterRuleStart,
  planAnchorDay,
  plannedWorkouts,
} from '../analytics/planned-days';
import { addDays } from '../days/civil-day';
import type { TableRow } from '../sdk/table-row';
import { pastWorkoutId } from './past-workouts';

type Workout = TableRow<'workouts'>;

type PlanColumns = Partial<TableRow<'workout_plans'>>;

/**
 * An edit of a plan. Hiding one clears the day of its publication, from which a plan without a start
 * counts, so that day becomes its start: published again, it has the same past.
 */
export function workoutPlanChanges(stored: PlanColumns, changes: PlanColumns): PlanColumns {
  const isHidden = stored.published_at && changes.published_at === null && !stored.start_date;
  return isHidden ? { start_date: planAnchorDay(stored), ...changes } : changes;
}

/**
 * The row that keeps what a workout asked for before today, to be stored when its rule changes or it
 * is deleted; null when nothing was asked for yet, or the past is kept already. `siblings` are all
 * workouts of the plan.
 */
export function pastToKeep(
  workout: Workout,
  plan: TableRow<'workout_plans'>,
  siblings: readonly Workout[],
  today: string,
): Workout | null {
  const yesterday = addDays(today, -1);
  const begin = planAnchorDay(plan);
  const start = laterRuleStart(workout, plan, siblings) ?? begin;
  if (!isAssignedPlan(plan, plan.user_id ?? '') || !begin || !start || start > yesterday)
    return null;
  const days = plannedWorkouts({ plans: [plan], workouts: siblings }, start, yesterday)
    .filter((planned) => planned.workout.id === workout.id)
    .map(({ day }) => day);
  return {
    ...workout,
    id: pastWorkoutId(workout.id, yesterday),
    rrule: null,
    // Without any date it would be a workout for any day, so it names one on which the plan is not in force.
    specific_dates: days.length > 0 ? days : [addDays(begin, -1)],
  };
}

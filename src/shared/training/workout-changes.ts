import { addDays } from '../days/civil-day';
import type { Zone } from '../days/client-day';
import { isPastRow, pastRowId } from '../days/past-rows';
import type { TableRow } from '../sdk/table-row';
import { laterStart, planAnchorDay, plannedWorkouts, trainingOfClient } from './planned-days';

type Workout = TableRow<'workouts'>;

type PlanColumns = Partial<TableRow<'workout_plans'>>;

const isHidden = (stored: PlanColumns, changes: PlanColumns): boolean =>
  Boolean(stored.published_at) && changes.published_at === null;

/**
 * An edit of a plan. Hiding one clears the day of its publication, from which a plan without a start
 * counts, so that day becomes its start: published again, it has the same past.
 */
export function workoutPlanChanges(
  stored: PlanColumns,
  changes: PlanColumns,
  timeZone: Zone,
): PlanColumns {
  return isHidden(stored, changes) && !stored.start_date
    ? { start_date: planAnchorDay(stored, timeZone), ...changes }
    : changes;
}

/**
 * Whether an edit would change what a plan asked for before today. Hidden or archived, it asks for
 * nothing; shown again, it must not ask for it in retrospect.
 */
export const rewritesPast = (stored: PlanColumns, changes: PlanColumns): boolean =>
  isHidden(stored, changes) ||
  Boolean(!stored.published_at && changes.published_at && stored.start_date) ||
  Boolean(stored.archived_at && changes.archived_at === null);

/**
 * The row that keeps what a workout asked for before today, to be stored when that is about to
 * change; null when there is no day before today, or its past is kept already. `siblings` are all
 * workouts of the plan.
 */
export function pastToKeep(
  workout: Workout,
  plan: TableRow<'workout_plans'>,
  siblings: readonly Workout[],
  today: string,
  timeZone: Zone,
): Workout | null {
  const yesterday = addDays(today, -1);
  const begin = planAnchorDay(plan, timeZone);
  const start = laterStart(workout, plan, siblings, timeZone) ?? begin;
  if (isPastRow(workout) || !begin || !start || start > yesterday) return null;
  const training = { ...trainingOfClient(plan.user_id ?? '', [plan], siblings), timeZone };
  const days = plannedWorkouts(training, start, yesterday)
    .filter((planned) => planned.workout.id === workout.id)
    .map(({ day }) => day);
  return {
    ...workout,
    id: pastRowId(workout.id, yesterday),
    rrule: null,
    // Without any date it would be a workout for any day, so it names one on which the plan is not in force.
    specific_dates: days.length > 0 ? days : [addDays(begin, -1)],
  };
}

import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { flushFirst } from '../../sync/server-commands';

export const PLAN_STILL_SYNCING = 'Plan changes are still syncing. Please try again.';

export const flushPlanChanges = (): Promise<void> =>
  flushFirst(['workout_exercises', 'workouts', 'workout_plans'], PLAN_STILL_SYNCING);

/** Null unless both are live and the plan is a client's rather than a template. */
export function readWorkoutWithPlan(workoutId: string | null | undefined) {
  const workout = mirrorReader.get('workouts', workoutId ?? '');
  const plan = mirrorReader.get('workout_plans', workout?.workout_plan_id ?? '');
  return workout && plan && !plan.is_template ? { workout, plan } : null;
}

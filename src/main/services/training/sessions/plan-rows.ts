import type { RowFields } from '@shared/sdk/table-row';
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

type Performed = RowFields<'workout_exercises', 'exercise_id' | 'equipment_variant_id'>;

/** Whether two entries are the same exercise on the same machine. */
export const isSameExercise = (a: Performed, b: Performed): boolean =>
  (a.exercise_id ?? null) === (b.exercise_id ?? null) &&
  (a.equipment_variant_id ?? null) === (b.equipment_variant_id ?? null);

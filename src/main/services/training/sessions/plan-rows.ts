import type { RowFields, TableRow } from '@shared/sdk/table-row';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { sdkStorage } from '../../persistence/sdk-storage';
import { clientOf } from '../../sdk/offline/change/row-defaults';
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

/** Who trains by a plan. It runs on under the contract that it was made for when another renews that. */
export const clientOfPlan = (plan: TableRow<'workout_plans'>): string | null =>
  clientOf('workout_plans', { ...plan }, (table, id) => sdkStorage.getRowById(table, id));

type Performed = RowFields<'workout_exercises', 'exercise_id' | 'equipment_variant_id'>;

/** Whether two entries are the same exercise on the same machine. */
export const isSameExercise = (a: Performed, b: Performed): boolean =>
  (a.exercise_id ?? null) === (b.exercise_id ?? null) &&
  (a.equipment_variant_id ?? null) === (b.equipment_variant_id ?? null);

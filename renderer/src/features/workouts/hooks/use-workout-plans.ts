import { useEntityDelete, useEntityUpdate } from '@/hooks/use-entity';

/** Silent: a plan's row shows a failure where it happened. */
export const useUpdateWorkoutPlan = () =>
  useEntityUpdate('workoutPlans', { meta: { silent: true } });

export const useDeleteWorkoutPlan = () =>
  useEntityDelete('workoutPlans', { meta: { silent: true } });

/*
 * Reads a template or plan with its day rows, and the entries of given days. The parent and its
 * days are separate queries whose last results are retained for display, while the flags beside
 * them describe the current reads. Plan editing and single-day lists share the same entries query.
 */
import { inDayOrder } from '@shared/training/workout-order';
import { useMemo } from 'react';
import { childrenOf } from '@/features/plans/lib/children-of';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { useEntityDetail } from '@/hooks/use-entity';
import { useRetained } from '@/hooks/use-retained';
import { whereIn } from '@/lib/query/filters';

export type WorkoutParent = 'workoutTemplates' | 'workoutPlans';

/** A template or plan with its day rows. One that was deleted keeps showing its last state. */
export function useTemplateDetail<Parent extends WorkoutParent>(id: string, parentEntity: Parent) {
  const parent = useEntityDetail(parentEntity, id);
  const days = useCompletePlanRows('workouts', childrenOf('workout_plan_id', id, 'day_index'));
  const template = useRetained(parent.data);
  // Day rows are taken over only while the parent exists, so a deleted parent can't have its
  // retained days replaced by an empty list.
  const dayRows = useRetained(parent.data ? days.data : undefined);
  const error = parent.error ?? days.error;
  // A null parent means that it was read and not found; undefined means that it hasn't been read
  // yet.
  return {
    template,
    workouts: useMemo(() => inDayOrder(dayRows?.items ?? []), [dayRows]),
    parentMissing: parent.data === null && !parent.error,
    readBlocked: !parent.data || !days.data || error !== null,
    hasLoadedWorkouts: dayRows !== null,
    isLoading: parent.isLoading || days.isLoading,
    isFetching: parent.isFetching || days.isFetching,
    readAt: Math.min(parent.dataUpdatedAt, days.dataUpdatedAt),
    error,
    refetch: () => Promise.all([parent.refetch(), days.refetch()]),
  };
}

/** The entries of the given days, in their order. */
export const useWorkoutEntries = (workoutIds: readonly string[]) =>
  useCompletePlanRows(
    'workoutExercises',
    { filters: [whereIn('workout_id', workoutIds)], orderBy: 'order_index', orderDir: 'ASC' },
    workoutIds.length > 0,
  );

export function useWorkoutExercises(workoutId: string | null | undefined) {
  // Without an id the list is empty, which turns the query off and leaves `exercises` empty.
  const { data, isLoading, error } = useWorkoutEntries(workoutId ? [workoutId] : []);
  return { exercises: data?.items ?? [], isLoading, error };
}

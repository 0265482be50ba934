import { pastToKeep, rewritesPast, workoutPlanChanges } from '@shared/training/workout-changes';
import { rulesOf } from './edit-rules';

export const workoutPlans = rulesOf<'workout_plans'>({
  completed: ({ before, change, isDraft }, { now, calendarOf }) => {
    if (before) return workoutPlanChanges(before, change, calendarOf(before).zone);
    return isDraft ? change : { ...change, published_at: change.published_at ?? now };
  },
  /** The past of the plan's workouts, where an edit of the plan would change it. */
  stored({ before: plan, change }, { reader, calendarOf }) {
    const workouts =
      plan && rewritesPast(plan, change)
        ? reader.rows('workouts', { where: { workout_plan_id: plan.id } })
        : [];
    const { today, zone } = calendarOf({ ...plan });
    const past = workouts.flatMap(
      (workout) => (plan && pastToKeep(workout, plan, workouts, today, zone)) ?? [],
    );
    return { table: 'workouts', rows: past };
  },
});

import { isAssignedPlan } from '@shared/training/planned-days';
import { pastToKeep } from '@shared/training/workout-changes';
import { rulesOf } from './edit-rules';

export const workouts = rulesOf<'workouts'>({
  others(_id, { before: workout, change }, { reader, calendarOf }) {
    const plan = workout && reader.get('workout_plans', workout.workout_plan_id ?? '');
    const isMoved = 'rrule' in change && (change.rrule ?? null) !== (workout?.rrule ?? null);
    if (!plan || !isAssignedPlan(plan, plan.user_id ?? '')) return [];
    if (!isMoved && !change.deleted_at) return [];
    const siblings = reader.rows('workouts', { where: { workout_plan_id: plan.id } });
    const { today, zone } = calendarOf(plan);
    const past = pastToKeep(workout, plan, siblings, today, zone);
    return past ? [past] : [];
  },
});

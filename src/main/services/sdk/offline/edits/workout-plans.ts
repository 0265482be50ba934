import { rulesOf } from './edit-rules';

export const workoutPlans = rulesOf<'workout_plans'>({
  completed: ({ before, change, isDraft }, { now }) =>
    before || isDraft ? change : { ...change, published_at: change.published_at ?? now },
});

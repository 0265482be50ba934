import { supplementPlanChanges } from '@shared/supplements/plan-changes';
import { rulesOf } from './edit-rules';

export const supplementPlans = rulesOf<'supplement_plans'>({
  completed: ({ before, change }, { now }) =>
    before ? supplementPlanChanges(before, change, now) : change,
});

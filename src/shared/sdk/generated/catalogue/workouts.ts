import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** Workout templates, the plans made for clients, and how they progress. */
export const workouts = {
  workout_templates: { access: access.staff },
  workout_plans: {
    access: access.coaching,
    scope: { client: 'user_id', contract: 'client_contract_id', sharedWhen: 'is_template' },
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
  },
  workouts: { access: access.coaching, scope: { parent: ['workout_plan_id', 'workout_plans'] } },
  workout_exercises: { access: access.coaching, scope: { parent: ['workout_id', 'workouts'] } },
  progression_rules: {
    access: access.coaching,
    scope: { parent: ['workout_plan_id', 'workout_plans'] },
  },
  progression_history: { access: access.coaching, scope: { client: 'user_id' } },
} as const satisfies Record<string, TableDefinition>;

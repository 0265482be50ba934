import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** Nutrition templates and plans, meals and the client's diary. */
export const nutrition = {
  nutrition_templates: { access: access.staff },
  nutrition_plans: {
    access: access.coaching,
    scope: { client: 'user_id', contract: 'client_contract_id', sharedWhen: 'is_template' },
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
  },
  nutrition_entries: {
    access: access.recorded,
    scope: { client: 'user_id', contract: 'client_contract_id' },
    silos: ['staff'],
    writes: ['create', 'delete'],
  },
  meal_schedules: {
    access: access.recorded,
    scope: { client: 'user_id' },
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
  },
  meal_schedule_completions: {
    access: access.recorded,
    scope: { client: 'user_id' },
    silos: ['staff'],
  },
  pantry_items: { access: access.recorded, scope: { client: 'user_id' }, silos: ['staff'] },
  company_recipes: { access: access.staff },
} as const satisfies Record<string, TableDefinition>;

import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** Habits and what clients made of them. */
export const habits = {
  habits: {
    access: access.recorded,
    scope: { client: 'user_id', contract: 'client_contract_id' },
  },
  habit_completions: {
    access: access.recorded,
    scope: { client: 'user_id', parent: ['habit_id', 'habits'] },
  },
  habit_streaks: {
    access: access.recorded,
    scope: { client: 'user_id', parent: ['habit_id', 'habits'] },
  },
  company_habit_templates: { access: access.staff },
} as const satisfies Record<string, TableDefinition>;

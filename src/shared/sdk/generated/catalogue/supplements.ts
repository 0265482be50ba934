import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** Supplements, medication and the cycle. */
export const supplements = {
  supplement_templates: { access: access.staff },
  supplement_template_items: { access: access.staff },
  supplement_plans: {
    access: access.coaching,
    scope: { client: 'user_id', contract: 'client_contract_id' },
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
    embeds: { items: ['supplement_plan_items', 'plan_id'] },
  },
  supplement_plan_items: {
    access: access.coaching,
    scope: { parent: ['plan_id', 'supplement_plans'] },
  },
  supplement_completions: {
    access: access.recorded,
    scope: { client: 'user_id', parent: ['plan_id', 'supplement_plans'] },
    softDelete: false,
    silos: ['staff'],
    writes: ['create'],
  },
  cycle_periods: {
    access: access.recorded,
    scope: { client: 'user_id', contract: 'client_contract_id' },
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
  },
  cycle_logs: {
    access: access.recorded,
    scope: { client: 'user_id', contract: 'client_contract_id' },
    silos: ['staff'],
    writes: ['create'],
  },
  cycle_settings: {
    access: access.recorded,
    scope: { client: 'user_id', contract: 'client_contract_id' },
  },
} as const satisfies Record<string, TableDefinition>;

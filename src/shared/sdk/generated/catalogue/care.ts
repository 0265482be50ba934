import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** What staff set down about a client and settle with the client. */
export const care = {
  client_notes: {
    columns: {
      uuid: 'user_id company_id client_contract_id created_by',
      text: 'content category',
      boolean: 'is_pinned',
    },
    access: access.staff,
    scope: { client: 'user_id' },
    silos: ['staff'],
  },
  client_goals: { access: access.coaching, scope: { client: 'user_id', contract: 'contract_id' } },
  goal_milestones: { access: access.coaching, scope: { parent: ['goal_id', 'client_goals'] } },
  phases: { access: access.coaching, scope: { client: 'user_id' } },
  client_metric_settings: { access: access.coaching, scope: { client: 'client_id' } },
  client_dashboard_settings: {
    access: access.coaching,
    scope: { client: 'client_id' },
    silos: ['staff'],
    channel: false,
  },
  staff_scope_revocations: {
    columns: { uuid: 'staff_user_id client_id client_contract_id company_id' },
    access: access.computed,
    channel: false,
  },
  day_overrides: {
    access: access.recorded,
    scope: { client: 'user_id', contract: 'client_contract_id' },
    silos: ['staff'],
    writes: ['create', 'delete'],
  },
  file_uploads: { access: access.recorded, scope: { client: 'user_id', sharedWhen: 'is_public' } },
} as const satisfies Record<string, TableDefinition>;

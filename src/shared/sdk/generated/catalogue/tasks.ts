import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** Tasks, what creates them, and the fields that a company adds to its records. */
export const tasks = {
  custom_field_definitions: { access: access.led },
  custom_field_values: {
    access: access.staff,
    scope: { client: 'client_id', contract: 'client_contract_id' },
  },
  tasks: { access: access.recorded, silos: ['staff'] },
  task_assignments: { access: access.recorded },
  task_comments: { access: access.recorded },
  task_attachments: { access: access.recorded },
  task_dependencies: { access: access.staff },
  task_templates: { access: access.led },
  task_generators: { access: access.led },
  task_generation_logs: { access: access.computed },
  trigger_client_overrides: { access: access.led, scope: { client: 'client_id' } },
  epics: { access: access.staff },
  smart_lists: { access: access.staff },
} as const satisfies Record<string, TableDefinition>;

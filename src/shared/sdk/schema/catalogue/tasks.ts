import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** Tasks, what creates them, and the fields that a company adds to its records. */
export const tasks = {
  custom_field_definitions: {
    columns: {
      uuid: 'company_id created_by',
      text: 'organization_id name key description field_type field_group',
      number: 'order_index',
      boolean: 'is_required is_visible',
      json: 'applies_to options',
    },
    documents: 'applies_to options',
    texts: 'name description field_group',
    access: access.led,
    indexes: ['company_id order_index'],
  },
  custom_field_values: {
    columns: {
      uuid: `field_definition_id company_id task_id epic_id client_id client_contract_id
        updated_by`,
      json: 'value',
    },
    texts: 'value',
    partOf: 'field_definition_id',
    computed: 'updated_by',
    access: access.staff,
    scope: {
      client: 'client_id',
      contract: 'client_contract_id',
      parent: ['task_id', 'tasks'],
      sharedThrough: ['epic_id', 'epics'],
    },
    references: { field_definition_id: 'custom_field_definitions' },
  },
  tasks: {
    columns: {
      uuid: 'company_id creator_id client_id epic_id generator_id',
      text: 'title description status priority task_scope',
      day: 'due_date start_date',
      instant: 'completed_at',
      number: 'estimated_time_minutes actual_time_minutes',
      boolean: 'is_automated',
      json: 'tags',
    },
    words: { status: ['todo', 'in_progress', 'review', 'blocked', 'done', 'cancelled'] },
    documents: 'tags',
    texts: 'title description',
    together: 'start_date due_date',
    since: { completed_at: 'status' },
    access: access.recorded,
    indexes: ['status due_date', 'company_id created_at'],
    silos: ['staff'],
    references: { generator_id: 'task_generators' },
  },
  task_assignments: {
    columns: { uuid: 'task_id assignee_id company_id', instant: 'assigned_at' },
    access: access.recorded,
    indexes: ['company_id created_at'],
  },
  task_comments: {
    columns: {
      uuid: 'task_id author_id company_id',
      text: 'content',
      boolean: 'is_edited',
      json: 'mentioned_user_ids',
    },
    access: access.recorded,
    partOf: 'task_id',
  },
  task_attachments: {
    columns: {
      uuid: 'task_id company_id media_id uploaded_by',
      text: 'filename mime_type url',
      instant: 'uploaded_at',
      number: 'file_size',
    },
    access: access.recorded,
  },
  task_dependencies: {
    columns: { uuid: 'task_id depends_on_task_id company_id', text: 'dependency_type' },
    access: access.staff,
    indexes: ['company_id created_at'],
    references: { depends_on_task_id: 'tasks' },
  },
  task_templates: {
    columns: {
      uuid: 'company_id created_by',
      text: 'organization_id name title_template description category default_priority default_status',
      number: 'usage_count version',
      boolean: 'is_public',
      json: 'tags',
    },
    documents: 'tags',
    texts: 'name title_template description',
    access: access.led,
    indexes: ['company_id name'],
  },
  task_generators: {
    columns: {
      uuid: 'company_id creator_id client_id epic_id',
      text: 'name description schedule_type task_scope',
      instant: 'last_generated_at next_generation_at',
      number: 'total_tasks_generated',
      boolean: 'is_active generate_per_client',
      json: 'schedule_config task_template assignment_rules trigger_config',
    },
    documents: 'schedule_config task_template assignment_rules trigger_config',
    meanings: { frequency: 'specific_days interval', trigger_type: 'thresholds' },
    texts: 'name description',
    access: access.staff,
    author: 'creator_id',
    indexes: ['company_id name'],
  },
  // The server adds what it knows about the run; all of it is shown as it is.
  task_generation_logs: { access: access.computed },
  trigger_client_overrides: {
    columns: {
      uuid: 'company_id generator_id client_id created_by',
      text: 'override_type reason',
      instant: 'snooze_until',
    },
    access: access.led,
    scope: { client: 'client_id' },
    references: { generator_id: 'task_generators' },
  },
  epics: {
    columns: {
      uuid: 'company_id creator_id',
      text: 'title description status',
      day: 'start_date end_date',
    },
    words: { status: ['active', 'completed', 'archived'] },
    texts: 'title description',
    together: 'start_date end_date',
    access: access.staff,
    indexes: ['company_id title'],
  },
  smart_lists: {
    columns: {
      uuid: 'company_id creator_id',
      text: 'name description',
      boolean: 'is_shared',
      json: 'filter_criteria',
    },
    documents: 'filter_criteria',
    texts: 'name description',
    access: access.staff,
    indexes: ['company_id name'],
  },
} as const satisfies Record<string, TableDefinition>;

import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** What staff record about a client and agree with the client. */
export const care = {
  client_notes: {
    columns: {
      uuid: 'user_id company_id client_contract_id created_by',
      text: 'content category',
      boolean: 'is_pinned',
    },
    texts: 'content',
    access: access.staff,
    indexes: ['user_id created_at'],
    scope: { client: 'user_id' },
    silos: ['staff'],
  },
  client_goals: {
    columns: {
      uuid: 'user_id company_id contract_id phase_id created_by',
      text: `title category status unit linked_metric_keys reducer goal_kind race_sport
        consent_state`,
      day: 'deadline entry_date',
      instant: 'completed_at',
      decimal: `start_value current_value target_value reducer_window_days race_distance_m
        race_target_seconds`,
      boolean: 'is_primary_race',
    },
    words: { status: ['active', 'in_progress', 'not_started', 'paused', 'completed', 'abandoned'] },
    since: { completed_at: 'status' },
    // The server brings `current_value` up to date, which no author's edit may take back.
    together: `title start_value target_value unit linked_metric_keys race_distance_m
      race_target_seconds`,
    access: access.coaching,
    scope: { client: 'user_id', contract: 'contract_id' },
    references: { contract_id: 'client_contracts' },
  },
  goal_milestones: {
    columns: {
      uuid: 'goal_id company_id created_by',
      text: 'description',
      day: 'target_date',
      decimal: 'target_value',
      boolean: 'completed',
    },
    texts: 'description',
    access: access.coaching,
    scope: { parent: ['goal_id', 'client_goals'] },
  },
  phases: {
    columns: {
      uuid: 'user_id company_id client_contract_id created_by',
      text: 'name intent notes color_hint',
      day: 'start_date end_date',
      boolean: 'is_template',
      json: 'target_outcomes',
    },
    documents: 'target_outcomes',
    texts: 'name notes',
    together: 'start_date end_date',
    access: access.coaching,
    scope: { client: 'user_id', sharedWhen: 'is_template' },
    indexes: ['user_id is_template name', 'user_id is_template updated_at', 'user_id start_date'],
  },
  client_metric_settings: {
    columns: {
      uuid: 'client_id company_id metric_id created_by',
      number: 'focus_rank',
      boolean: 'is_enabled client_can_view client_can_log',
    },
    access: access.coaching,
    scope: { client: 'client_id' },
  },
  client_dashboard_settings: {
    columns: { uuid: 'client_id company_id', json: 'cards' },
    access: access.coaching,
    scope: { client: 'client_id' },
    silos: ['staff'],
    channel: false,
  },
  staff_scope_revocations: {
    columns: { uuid: 'staff_user_id client_id client_contract_id company_id' },
    access: access.computed,
    personal: 'staff_user_id = $user_id',
    channel: false,
  },
  day_overrides: {
    columns: {
      uuid: 'user_id company_id client_contract_id created_by',
      text: 'feature mode note',
      day: 'override_date',
      json: 'payload',
    },
    access: access.recorded,
    indexes: ['user_id override_date', 'client_contract_id override_date'],
    scope: { client: 'user_id', contract: 'client_contract_id' },
    silos: ['staff'],
    writes: ['create', 'delete'],
  },
  file_uploads: {
    columns: {
      uuid: 'user_id company_id media_id uploaded_by',
      text: 'filename original_filename mime_type url thumbnail_url storage_path',
      instant: 'uploaded_at',
      number: 'file_size',
      boolean: 'is_public',
    },
    access: access.recorded,
    scope: { client: 'user_id', sharedWhen: 'is_public' },
  },
} as const satisfies Record<string, TableDefinition>;

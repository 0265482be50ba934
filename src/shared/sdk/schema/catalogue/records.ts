import { access } from '../access';
import type { TableDefinition } from '../table-definition';

const client = { client: 'user_id' } as const;

/** Neither mirrored as a whole nor known to the pages. */
const aside = { fullMirror: false, channel: false } as const;

/** What is fetched only on demand, and what the server keeps but no screen reads. */
export const records = {
  audit_log: {
    columns: {
      uuid: 'company_id changed_by',
      text: 'table_name action',
      instant: 'changed_at',
      json: 'primary_key row_old row_new',
    },
    access: access.leaders,
    indexes: [
      'company_id changed_at',
      'company_id changed_by changed_at',
      'company_id table_name changed_at',
      'company_id table_name primary_key',
    ],
    fullMirror: false,
  },
  invitation_tokens: { access: access.leaders, fullMirror: false },
  invitation_accept_attempts: { access: access.none, ...aside },
  data_processing_agreements: { access: access.leaders, ...aside },
  client_plan_instances: {
    access: access.computed,
    scope: { client: 'user_id', contract: 'client_contract_id' },
    ...aside,
  },
  client_recommendations: { access: access.computed, scope: client, ...aside },
  client_muscle_volume_detail: { access: access.computed, scope: client, ...aside },
  workout_routes: { access: access.computed, scope: client, ...aside },
  equipment_brands: { access: access.computed, ...aside },
  user_favorite_exercises: { access: access.recorded, ...aside },
  exercise_usage_counts: { access: access.computed, ...aside },
  chat_user_presence: { access: access.none, ...aside },
  chat_notification_queue: { access: access.none, ...aside },
  chat_notification_queue_dead: { access: access.none, ...aside },
  user_device_tokens: { access: access.none, ...aside },
  company_email_sends: { access: access.none, ...aside },
  company_email_sends_dead: { access: access.none, ...aside },
  email_templates: { access: access.none, ...aside },
  email_logs: { access: access.none, ...aside },
  // Written by this application alone, to pace how often it publishes a client's figures.
  analytics_run_log: {
    columns: {
      uuid: 'client_id company_id analytics_id run_by',
      text: 'triggered_by',
      instant: 'run_at',
      number: 'duration_ms',
    },
    access: access.none,
    ...aside,
  },
  webhook_events: { access: access.none, ...aside },
  refresh_tokens: { access: access.none, ...aside },
  sessions: { access: access.none, ...aside },
} as const satisfies Record<string, TableDefinition>;

/**
 * Tables that the application knows but the server's sync doesn't serve: nobody may pull them, and
 * they never announce a change.
 */
export const unserved = {
  chat_typing_indicators: { access: access.none, fullMirror: false },
  invoices: { access: access.none, fullMirror: false },
  payment_methods: { access: access.none, fullMirror: false },
  payment_transactions: { access: access.none, fullMirror: false },
  personal_recipes: { access: access.none, fullMirror: false },
  subscription_contracts: { access: access.none, fullMirror: false },
  progress_entries: { access: access.none, channel: false },
  health_samples: { access: access.none, channel: false },
  // Photos are pulled from the staff's silo while they are shown, never into the mirror.
  body_photos: {
    columns: {
      uuid: 'user_id company_id media_id created_by',
      text: 'pose caption',
      instant: 'captured_at',
      decimal: 'weight_kg_snapshot body_fat_pct_snapshot',
    },
    access: access.none,
    silos: ['staff'],
    ...aside,
  },
} as const satisfies Record<string, TableDefinition>;

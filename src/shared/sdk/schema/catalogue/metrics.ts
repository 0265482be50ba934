import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** Measurements, what clients consent to share of them, and what is computed from them. */
export const metrics = {
  progress_metrics: {
    columns: {
      uuid: 'company_id created_by',
      text: 'metric_key name description unit category',
      number: 'display_order',
      boolean: 'is_system',
    },
    access: access.coaching,
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
  },
  progress_metric_translations: { access: access.coaching },
  metric_entries: {
    columns: {
      uuid: 'user_id company_id metric_id created_by',
      text: 'metric_key value_text unit source_type source_id source_name session_id notes',
      instant: 'measured_at',
      day: 'value_date',
      number: 'value_number',
      boolean: 'value_boolean',
    },
    access: access.recorded,
    // All but the first hold only some sources: see `EXPRESSION_INDEX_PREDICATES`.
    indexes: [
      'user_id metric_key measured_at',
      'user_id measured_at source_type',
      'user_id source_type measured_at',
      'user_id source_type',
    ],
    scope: { client: 'user_id' },
    hydrate: false,
    silos: ['staff'],
    writes: ['create', 'delete'],
  },
  health_data_consent: {
    columns: { uuid: 'user_id company_id', text: 'category', instant: 'granted_at revoked_at' },
    access: access.computed,
    indexes: ['revoked_at updated_at user_id category'],
    scope: { client: 'user_id' },
  },
  client_analytics: {
    columns: {
      uuid: 'user_id company_id computed_by created_by',
      text: 'engagement_trend risk_level',
      instant: 'computed_at',
      number: 'engagement_score',
      json: `engagement_components workout_analytics nutrition_analytics supplement_analytics
        progress_analytics goal_analytics communication_analytics contract_analytics risks
        achievements streaks`,
    },
    access: access.staff,
    scope: { client: 'user_id' },
    channel: false,
  },
  client_weekly_summaries: {
    columns: {
      uuid: 'user_id company_id',
      day: 'week_start',
      decimal: 'total_volume_kg session_count avg_calories_per_day',
    },
    access: access.computed,
    scope: { client: 'user_id' },
  },
  client_muscle_volume: {
    columns: {
      uuid: 'user_id company_id',
      text: 'muscle_group muscle_id',
      day: 'week_start',
      decimal: 'volume_kg session_count set_count',
    },
    access: access.computed,
    scope: { client: 'user_id' },
  },
  client_correlation_insights: {
    columns: {
      uuid: 'user_id company_id',
      text: 'metric_a_key metric_b_key',
      instant: 'last_computed_at',
      decimal: 'coefficient sample_size',
    },
    access: access.computed,
    scope: { client: 'user_id' },
  },
} as const satisfies Record<string, TableDefinition>;

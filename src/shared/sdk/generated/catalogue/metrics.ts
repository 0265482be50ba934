import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** Measurements, what clients consent to share of them, and what the server computes. */
export const metrics = {
  progress_metrics: {
    access: access.coaching,
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
  },
  progress_metric_translations: { access: access.coaching },
  metric_entries: {
    access: access.recorded,
    scope: { client: 'user_id' },
    hydrate: false,
    silos: ['staff'],
    writes: ['create', 'delete'],
  },
  health_data_consent: {
    columns: {
      uuid: 'user_id company_id',
      text: 'category',
      instant: 'revoked_at',
    },
    access: access.computed,
    scope: { client: 'user_id' },
  },
  client_analytics: { access: access.staff, scope: { client: 'user_id' }, channel: false },
  client_weekly_summaries: { access: access.computed, scope: { client: 'user_id' } },
  client_muscle_volume: { access: access.computed, scope: { client: 'user_id' } },
  client_correlation_insights: { access: access.computed, scope: { client: 'user_id' } },
} as const satisfies Record<string, TableDefinition>;

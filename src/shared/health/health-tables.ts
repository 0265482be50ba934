import type { ServerRow } from '../sdk/change-set';

/** Tables whose rows are a person's own health data, whoever in the company wrote them. */
export const personalHealthTables: ReadonlySet<string> = new Set([
  'profiles',
  'workout_sessions',
  'workout_session_exercises',
  'workout_session_sets',
  'external_workouts',
  'workout_routes',
  'nutrition_entries',
  'cycle_periods',
  'cycle_logs',
  'cycle_settings',
]);

/** Results that the server computed from health data of several scopes at once. */
export const derivedHealthTables: ReadonlySet<string> = new Set([
  'client_correlation_insights',
  'client_weekly_summaries',
  'metric_daily_rollup',
  'client_correlation_state',
  'client_recommendations',
  'client_analytics',
  'client_recovery_breakdown',
  'nutrition_adherence_daily',
]);

/** Every table whose rows consent can take away. */
export const healthMirrorTables: readonly string[] = [
  ...personalHealthTables,
  'metric_entries',
  'body_photos',
  ...derivedHealthTables,
];

const underPolicy: ReadonlySet<string> = new Set(healthMirrorTables);

/** Without a table the result is for all of them. */
export function requiresHealthPolicy(table?: string): boolean {
  return table === undefined || underPolicy.has(table);
}

/** Coaching rows that repeat measurements, with what they say instead while those are withheld. */
const withheldReadings: ReadonlyMap<string, ServerRow> = new Map([
  ['client_goals', { start_value: null, current_value: null, consent_state: 'consent_missing' }],
  ['habit_completions', { value_number: null }],
]);

export const repeatsReadings = (table: string): boolean => withheldReadings.has(table);

export const isRepeatedReading = (table: string, column: string): boolean =>
  column in (withheldReadings.get(table) ?? {});

export const withoutReadings = (table: string, row: ServerRow): ServerRow => ({
  ...row,
  ...withheldReadings.get(table),
});

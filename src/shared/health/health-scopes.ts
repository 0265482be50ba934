/** Whose health data a row is, and which consents it depends on. */
import { isRecord, parseJson } from '../core/guards';
import { consentCategoryOf, HEALTH_CONSENT_MAP } from '../metrics/catalogue';
import type { ServerRow } from '../sdk/change-set';
import {
  ALL_HEALTH_SCOPES,
  type ConsentEpochs,
  epochOf,
  type HealthScope,
  IMPORT_SCOPES,
  isImportSource,
} from '../sdk/health-consent';
import { personalHealthTables } from './health-tables';

/**
 * One filled field among these is enough to make an imported workout or route depend on `vitals`
 * as well as `activity`.
 */
export const HEART_FIELDS = ['avg_hr', 'max_hr', 'hr_summary', 'j_laps', 'laps', 'raw'] as const;
export const THRESHOLD_FIELDS = [
  'hr_max',
  'hr_rest_manual',
  'lthr',
  'threshold_pace_s_per_km',
  'hr_zone_boundaries',
] as const;
export const ENERGY_FIELDS = ['est_active_kcal', 'estimated_calories', 'calories_burned'] as const;

/**
 * The prefix takes in `workout_sessions` as well as the exercise and set tables below it.
 */
export const isSessionTable = (table: string) => table.startsWith('workout_session');
const isWorkoutImportTable = (table: string) =>
  table === 'external_workouts' || table === 'workout_routes';

/**
 * Zero, an empty string and an empty object count as held; only null and undefined do not.
 */
const holdsAny = (row: ServerRow, fields: readonly string[]) =>
  fields.some((field) => row[field] !== undefined && row[field] !== null);

/** The person whose data a row is. */
export function subjectOf(table: string, row: ServerRow): string {
  const subject = table === 'profiles' ? row.id : row.user_id;
  // A missing or non-text id becomes an empty string, so callers can compare without a null check.
  return typeof subject === 'string' ? subject : '';
}

/** Coaching data that a colleague recorded about the actor is not the actor's own. */
export function personalHealthRow(table: string, row: ServerRow, actor: string): boolean {
  // Comes first, so that having written a row about somebody else does not make it the actor's
  // own.
  if (subjectOf(table, row) !== actor) return false;
  // Any one reason is enough. A `metric_entries` row with a company, written by a colleague and
  // not imported, fails all four; a `workout_sessions` row with the same fields passes by its
  // table.
  return (
    !row.company_id ||
    row.created_by === actor ||
    isImportSource(row.source_type) ||
    personalHealthTables.has(table)
  );
}

/** The import behind a cardiovascular day value that was computed here. */
function cardioImport(row: ServerRow): Readonly<Record<string, unknown>> | null {
  if (row.metric_key !== 'cardiovascular_day_input' || row.source_type !== 'formula') return null;
  // The value may arrive as JSON text or already parsed; both forms end in the same record check.
  const record = typeof row.value_text === 'string' ? parseJson(row.value_text) : row.value_text;
  if (!isRecord(record)) return null;
  const { import_source: source } = record;
  return source === 'apple_health' || source === 'health_connect' ? record : null;
}

/** When the data came about, as far as an erasure's cutoff is concerned. */
export function healthErasureTimestamp(table: string, row: ServerRow): unknown {
  const imported = table === 'metric_entries' ? cardioImport(row) : null;
  // The start of the sample is preferred: with `sample_start` S and `start` T the result is S. The
  // row's own `created_at` would tell when the day was computed, not when it was measured.
  if (imported) return imported.sample_start ?? imported.start;
  return table === 'profiles' || isSessionTable(table) ? row.updated_at : row.created_at;
}

/** Depends on sleep and heart rate, whatever its own category is. */
const RECOVERY_SCORE = 'recovery_score';

function metricScopes(key: unknown): readonly HealthScope[] {
  if (typeof key !== 'string') return [];
  const category = consentCategoryOf(key);
  // The score's own category, if it has one, is kept and the two scopes are added, so withdrawing
  // either reaches it.
  return [...(category ? [category] : []), ...(key === RECOVERY_SCORE ? ['sleep', 'vitals'] : [])];
}

/**
 * The score is appended by hand, so it is found under `sleep` and `vitals` without relying on an
 * entry in the map.
 */
export const metricKeysUnder = (scope: HealthScope): string[] =>
  [...Object.keys(HEALTH_CONSENT_MAP), RECOVERY_SCORE].filter((key) =>
    metricScopes(key).includes(scope),
  );

export function healthScopesForRow(table: string, row: ServerRow): HealthScope[] {
  // `importScopes` builds a new array on each call, which is why the pushes below cannot leak into
  // shared data.
  const scopes = importScopes(table, row);
  if (table === 'metric_entries') {
    scopes.push(...metricScopes(row.metric_key));
  } else if (table === 'body_photos') {
    scopes.push('body', 'media_body');
  } else if (table === 'nutrition_entries') {
    scopes.push('nutrition');
    if (row.photo_media_id) scopes.push('media_nutrition');
  } else if (table.startsWith('cycle_')) {
    scopes.push('reproductive');
  } else if (isWorkoutImportTable(table)) {
    scopes.push('activity');
    if (holdsAny(row, HEART_FIELDS)) scopes.push('vitals');
  } else if (table === 'profiles') {
    if (holdsAny(row, ['height_cm', 'weight_kg'])) scopes.push('body');
    if (holdsAny(row, THRESHOLD_FIELDS)) scopes.push('vitals');
  } else if (isSessionTable(table)) {
    if (holdsAny(row, ['heart_rate_summary'])) scopes.push('vitals');
    if (holdsAny(row, ENERGY_FIELDS)) scopes.push('body');
    const { session_media: media } = row;
    // An empty `session_media` list is not media, so such a session does not depend on
    // `media_activity`.
    if (row.video_media_id || (Array.isArray(media) && media.length > 0)) {
      scopes.push('media_activity');
    }
  }
  return scopes;
}

function importScopes(table: string, row: ServerRow): HealthScope[] {
  if (table !== 'metric_entries' && !isWorkoutImportTable(table)) return [];
  const imported = table === 'metric_entries' ? cardioImport(row) : null;
  // A computed cardio day has `formula` as its `source_type`, so its provider has to come from the
  // parsed value. With `health_connect` in there the result is `import_health_connect`.
  const source = imported ? imported.import_source : row.source_type;
  return isImportSource(source) ? [IMPORT_SCOPES[source]] : [];
}

/** True when the consent behind a write of the actor's own data moved, or is paused. */
export function staleHealthIntent(
  table: string,
  row: ServerRow,
  actor: string,
  captured: ConsentEpochs,
  current: ConsentEpochs,
  paused: readonly HealthScope[],
): boolean {
  if (!personalHealthRow(table, row, actor)) return false;
  const scopes = healthScopesForRow(table, row);
  // A pause of everything needs its own check, as the row's scopes name single consents. A row
  // without scopes passes even then.
  if (scopes.length > 0 && paused.includes(ALL_HEALTH_SCOPES)) return true;
  // One affected scope is enough. Epochs are compared for inequality, not order, so a consent that
  // was withdrawn and given again still invalidates the write if its epoch changed.
  return scopes.some(
    (scope) => paused.includes(scope) || epochOf(captured, scope) !== epochOf(current, scope),
  );
}

import { isRecord, isUuid, parseJson } from '../core/guards';
import { HEALTH_CONSENT_MAP } from '../metrics/catalogue';
import type { ServerRow } from '../sdk/change-set';
import {
  ALL_HEALTH_SCOPES,
  type ConsentEpochs,
  epochOf,
  type HealthScope,
  IMPORT_SCOPES,
  isImportSource,
  isMediaScope,
  MEAL_PHOTO_ANALYSIS,
} from './health-consent';
import { derivedHealthTables, personalHealthTables } from './health-tables';

/*
 * What consent leaves of a row. Everything here reads its arguments alone and returns the same row
 * it was given when there is nothing to remove, so a caller sees a change by `!==`.
 */

const HEART_FIELDS = ['avg_hr', 'max_hr', 'hr_summary', 'j_laps', 'laps', 'raw'] as const;
const THRESHOLD_FIELDS = [
  'hr_max',
  'hr_rest_manual',
  'lthr',
  'threshold_pace_s_per_km',
  'hr_zone_boundaries',
] as const;
const ENERGY_FIELDS = ['est_active_kcal', 'estimated_calories', 'calories_burned'] as const;

const vitalsFields = [
  'heart_rate_summary',
  ...HEART_FIELDS,
  ...THRESHOLD_FIELDS,
  'hr_max_source',
  'hr_max_set_at',
  'hr_rest_manual_source',
  'hr_rest_manual_set_at',
  'lthr_source',
  'lthr_set_at',
  'threshold_pace_s_per_km_source',
  'threshold_pace_s_per_km_set_at',
] as const;

const bodyFields = ['height_cm', 'weight_kg', ...ENERGY_FIELDS] as const;

export const healthMediaFields = [
  'media_id',
  'media_ids',
  'photo_url',
  'image_url',
  'photo_media_id',
  'video_media_id',
  'session_media',
] as const;

/** All that a row which consent keeps may have lost. */
export const redactableFields: readonly string[] = [
  ...vitalsFields,
  ...bodyFields,
  ...healthMediaFields,
];

const isSessionTable = (table: string) => table.startsWith('workout_session');
const isCycleTable = (table: string) => table.startsWith('cycle_');
const isWorkoutImportTable = (table: string) =>
  table === 'external_workouts' || table === 'workout_routes';

/** Media and their analysis say nothing about the measurements themselves. */
export const concernsValues = (scope: HealthScope) =>
  !isMediaScope(scope) && scope !== MEAL_PHOTO_ANALYSIS;

const holdsAny = (row: ServerRow, fields: readonly string[]) =>
  fields.some((field) => row[field] !== undefined && row[field] !== null);

/** The person whose data a row is. */
export function subjectOf(table: string, row: ServerRow): string {
  const subject = table === 'profiles' ? row.id : row.user_id;
  return typeof subject === 'string' ? subject : '';
}

/** Coaching data that a colleague recorded about the actor is not the actor's own. */
export function personalHealthRow(table: string, row: ServerRow, actor: string): boolean {
  if (subjectOf(table, row) !== actor) return false;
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
  const record = typeof row.value_text === 'string' ? parseJson(row.value_text) : row.value_text;
  if (!isRecord(record)) return null;
  const { import_source: source } = record;
  return source === 'apple_health' || source === 'health_connect' ? record : null;
}

/** When the data came about, as far as an erasure's cutoff is concerned. */
export function healthErasureTimestamp(table: string, row: ServerRow): unknown {
  const imported = table === 'metric_entries' ? cardioImport(row) : null;
  if (imported) return imported.sample_start ?? imported.start;
  return table === 'profiles' || isSessionTable(table) ? row.updated_at : row.created_at;
}

/** Depends on sleep and heart rate, whatever its own category is. */
const RECOVERY_SCORE = 'recovery_score';

function metricScopes(key: unknown): readonly HealthScope[] {
  if (typeof key !== 'string') return [];
  const category = Object.hasOwn(HEALTH_CONSENT_MAP, key) ? HEALTH_CONSENT_MAP[key] : undefined;
  return [...(category ? [category] : []), ...(key === RECOVERY_SCORE ? ['sleep', 'vitals'] : [])];
}

export const metricKeysUnder = (scope: HealthScope): string[] =>
  [...Object.keys(HEALTH_CONSENT_MAP), RECOVERY_SCORE].filter((key) =>
    metricScopes(key).includes(scope),
  );

export function healthScopesForRow(table: string, row: ServerRow): HealthScope[] {
  const scopes = importScopes(table, row);
  if (table === 'metric_entries') {
    scopes.push(...metricScopes(row.metric_key));
  } else if (table === 'body_photos') {
    scopes.push('body', 'media_body');
  } else if (table === 'nutrition_entries') {
    scopes.push('nutrition');
    if (row.photo_media_id) scopes.push('media_nutrition');
  } else if (isCycleTable(table)) {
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
    if (row.video_media_id || (Array.isArray(media) && media.length > 0)) {
      scopes.push('media_activity');
    }
  }
  return scopes;
}

function importScopes(table: string, row: ServerRow): HealthScope[] {
  if (table !== 'metric_entries' && !isWorkoutImportTable(table)) return [];
  const imported = table === 'metric_entries' ? cardioImport(row) : null;
  const source = imported ? imported.import_source : row.source_type;
  return isImportSource(source) ? [IMPORT_SCOPES[source]] : [];
}

/** What the actor's own consent leaves of a row; null drops it. */
export function redactHealthRow(
  table: string,
  row: ServerRow,
  actor: string,
  scope: HealthScope,
): ServerRow | null {
  if (!personalHealthRow(table, row, actor)) return row;
  return redactPersonalRow(table, row, scope, !row.company_id);
}

/** What is left for the company when a client no longer shares `scope`; null drops the row. */
export function redactSharedHealthRow(
  table: string,
  row: ServerRow,
  scope: HealthScope,
): ServerRow | null {
  // The coach keeps the diary that the coaching itself is about.
  if (table === 'nutrition_entries' && scope === 'nutrition') return row;
  if (!subjectOf(table, row)) return row;
  return redactPersonalRow(table, row, scope, true);
}

function redactPersonalRow(
  table: string,
  row: ServerRow,
  scope: HealthScope,
  outsideCompany: boolean,
): ServerRow | null {
  // A computed value may depend on anything, so it is removed by every withdrawal of values.
  if (table === 'metric_entries' && outsideCompany && row.source_type === 'formula') {
    if (concernsValues(scope)) return null;
  }
  if (derivedHealthTables.has(table)) return concernsValues(scope) ? null : row;
  if (losesFieldsOnly(table, scope)) return clearFields(row, fieldsUnder(table, scope));
  if (scope === ALL_HEALTH_SCOPES || healthScopesForRow(table, row).includes(scope)) return null;
  return row;
}

/** Tables whose rows only ever lose fields, whatever is withdrawn. */
export const keepsEveryRow = (table: string) => table === 'profiles' || isSessionTable(table);

/** False when `redactSharedHealthRow` keeps every row of the table under that scope. */
export const sharingMayDropRows = (table: string, scope: HealthScope) =>
  table === 'nutrition_entries' ? scope === ALL_HEALTH_SCOPES : !losesFieldsOnly(table, scope);

/** Rows that hold more than the data of one scope stay, without its fields. */
const losesFieldsOnly = (table: string, scope: HealthScope) =>
  keepsEveryRow(table) ||
  (table === 'external_workouts' && scope === 'vitals') ||
  (table === 'metric_entries' && isMediaScope(scope)) ||
  (table === 'nutrition_entries' && scope === 'media_nutrition');

function fieldsUnder(table: string, scope: HealthScope): readonly string[] {
  if (scope === ALL_HEALTH_SCOPES) return redactableFields;
  if (scope === 'vitals' || scope.startsWith('import_')) return vitalsFields;
  if (scope === 'body') return bodyFields;
  const coversMedia = isSessionTable(table) ? scope === 'media_activity' : isMediaScope(scope);
  return coversMedia ? healthMediaFields : [];
}

function clearFields(row: ServerRow, fields: readonly string[]): ServerRow {
  let copy: Record<string, unknown> | null = null;
  for (const field of fields) {
    const value = row[field];
    const isList = Array.isArray(value) && (healthMediaFields as readonly string[]).includes(field);
    if (value === undefined || value === null || (isList && value.length === 0)) continue;
    copy ??= { ...row };
    copy[field] = isList ? [] : null;
  }
  return copy ?? row;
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
  if (scopes.length > 0 && paused.includes(ALL_HEALTH_SCOPES)) return true;
  return scopes.some(
    (scope) => paused.includes(scope) || epochOf(captured, scope) !== epochOf(current, scope),
  );
}

/** The ids and addresses of media found anywhere inside a value. */
export function healthMediaReferences(value: unknown): string[] {
  if (Array.isArray(value)) return value.flatMap(healthMediaReferences);
  if (isRecord(value)) return Object.values(value).flatMap(healthMediaReferences);
  if (typeof value !== 'string') return [];
  if (isUuid(value) || /^https?:\/\//.test(value)) return [value];
  return /^[[{]/.test(value) ? healthMediaReferences(parseJson(value)) : [];
}

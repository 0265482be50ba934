/*
 * What consent leaves of a row. Everything here reads its arguments alone and returns the same row
 * it was given when there is nothing to remove, so a caller sees a change by `!==`.
 */
import { isRecord, isUuid, parseJson } from '../core/guards';
import type { ServerRow } from '../sdk/change-set';
import {
  ALL_HEALTH_SCOPES,
  type HealthScope,
  isMediaScope,
  MEAL_PHOTO_ANALYSIS,
} from '../sdk/health-consent';
import {
  ENERGY_FIELDS,
  HEART_FIELDS,
  healthScopesForRow,
  isSessionTable,
  personalHealthRow,
  subjectOf,
  THRESHOLD_FIELDS,
} from './health-scopes';
import { derivedHealthTables } from './health-tables';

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

/** The load that a set really moved holds the body's own weight. */
const bodyFields = ['height_cm', 'weight_kg', 'effective_load_kg', ...ENERGY_FIELDS] as const;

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

/** Media and their analysis say nothing about the measurements themselves. */
export const concernsValues = (scope: HealthScope) =>
  !isMediaScope(scope) && scope !== MEAL_PHOTO_ANALYSIS;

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

/** The ids and addresses of media found anywhere inside a value. */
export function healthMediaReferences(value: unknown): string[] {
  if (Array.isArray(value)) return value.flatMap(healthMediaReferences);
  if (isRecord(value)) return Object.values(value).flatMap(healthMediaReferences);
  if (typeof value !== 'string') return [];
  if (isUuid(value) || /^https?:\/\//.test(value)) return [value];
  return /^[[{]/.test(value) ? healthMediaReferences(parseJson(value)) : [];
}

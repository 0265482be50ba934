import { canonicalJson, isSameJson } from '@shared/core/canonical-json';
import type { UnknownRecord } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { dateOnly } from '@shared/days/civil-day';
import { todayLocalKey } from '@shared/text/format-date';
import { sha256 } from '../sha256';

/** Depends on the order of keys. */
export const hash = (value: unknown): string => sha256(JSON.stringify(value) ?? '');

/**
 * Every change of a stored row gives it a new stamp, which is the same here as on the server. Its values
 * aren't: the server adds columns, and returns some in another form.
 */
export function rowVersion(row: UnknownRecord): string {
  const { updated_at, deleted_at = null } = row;
  return hash(updated_at ? [key(row), updated_at, deleted_at] : canonicalJson(row));
}

const PLANS = 'workout_plans workouts nutrition_plans supplement_plans'.split(' ');

/**
 * What a change rests on in a row that it only names, which may be edited otherwise meanwhile: which exercise it
 * is, whether a phase or plan is over, and what a plan asks of the single day that changes, if one does.
 */
export function sourceVersion(table: string, row: UnknownRecord, day?: string | null) {
  const isOver = (dateOnly(row.end_date) ?? '9') < (day ?? todayLocalKey());
  if (table === 'phases') return String(isOver);
  if (table === 'workout_exercises')
    return hash([row.exercise_id, row.activity_type, row.equipment_variant_id]);
  if (!PLANS.includes(table)) return rowVersion(row);
  const { start_date, data, published_at, archived_at, is_active, status } = row;
  const asked = [dateOnly(start_date), canonicalJson(jsonRecord(data)), !published_at, !is_active];
  return hash([!archived_at, status, day ? [...asked, isOver] : null]);
}

export const aiValuesEqual = isSameJson;

export const key = (row: UnknownRecord): string => String(row.id ?? row.habit_id ?? row.user_id);

import { canonicalJson, isSameJson } from '@shared/core/canonical-json';
import type { UnknownRecord } from '@shared/core/guards';
import { jsonList, jsonRecord } from '@shared/core/json-column';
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

export const PLANS = 'workout_plans workouts nutrition_plans supplement_plans'.split(' ');

/** Of a plan that a change only refers to, its days and what it asks for: all else may be edited meanwhile. */
export function sourceVersion(table: string, row: UnknownRecord): string {
  // Nothing is bound to one that is over, and only from such a one are habits carried over.
  if (table === 'phases') return String((dateOnly(row.end_date) ?? '9') < todayLocalKey());
  if (!PLANS.includes(table)) return rowVersion(row);
  const { start_date, rrule, published_at, archived_at, is_active, status = null } = row;
  const asked = canonicalJson([rrule, jsonList(row.specific_dates), jsonRecord(row.data)]);
  return hash([dateOnly(start_date), asked, !published_at, !archived_at, !is_active, status]);
}

export const aiValuesEqual = isSameJson;

export const key = (row: UnknownRecord): string => String(row.id ?? row.habit_id ?? row.user_id);

import { canonicalJson, isSameJson } from '@shared/core/canonical-json';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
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

export const aiValuesEqual = isSameJson;

export const key = (row: UnknownRecord): string => String(row.id ?? row.habit_id ?? row.user_id);

/** As the rules of the screens take a row. */
export const keyed = (row: UnknownRecord) => ({
  ...row,
  id: key(row),
  name: textOrNull(row.name),
  data: row.data,
});

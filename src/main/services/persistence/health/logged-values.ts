import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { subjectOf } from '@shared/health/health-scopes';
import {
  isRepeatedReading,
  repeatsReadings,
  requiresHealthPolicy,
} from '@shared/health/health-tables';
import { WITHHELD_VALUE } from '@shared/sdk/health-consent';
import type { MirrorRow } from '../store/rows';
import { leavesEveryRow } from './admission';
import type { HealthState } from './health-state';
import { admitRow, type StoredRow } from './repeated-readings';
import { deniedScopes } from './sharing';

/** The columns among `values` that may not be read now. `whole` is the row that they belong to. */
function withheldColumns(
  state: HealthState,
  table: string,
  whole: MirrorRow,
  values: UnknownRecord,
  actor: string,
  storedRow: StoredRow,
): readonly string[] {
  const columns = Object.keys(values);
  // A row that is no longer here could be that of anybody who withdrew.
  if (!subjectOf(table, whole) && deniedScopes(state).size > 0) {
    return repeatsReadings(table)
      ? columns.filter((column) => isRepeatedReading(table, column))
      : columns;
  }
  const left = admitRow(state, table, whole, actor, storedRow);
  return left ? columns.filter((column) => left[column] !== whole[column]) : columns;
}

/**
 * An entry of the change log without the values that consent withholds from the logged row itself.
 * The stored entry keeps them, so they can be read again once they are shared again.
 */
export function admitLoggedValues(
  state: HealthState,
  entry: MirrorRow,
  actor: string,
  storedRow: StoredRow,
): MirrorRow {
  const table = textOrNull(entry.table_name) ?? '';
  if (leavesEveryRow(state) || !(requiresHealthPolicy(table) || repeatsReadings(table)))
    return entry;
  const id = textOrNull(jsonRecord(entry.primary_key).id) ?? textOrNull(entry.primary_key) ?? '';
  // An update logs only what it changed, which doesn't tell whose row it is.
  const current = storedRow(table, id);

  const admitted = (column: 'row_old' | 'row_new', updated_at: unknown): unknown => {
    const values = jsonRecord(entry[column]);
    // Admission lets deleted rows pass, as nobody reads them; their logged values are read.
    const whole = { ...current, id, updated_at, ...values, deleted_at: null };
    const withheld = withheldColumns(state, table, whole, values, actor, storedRow);
    if (withheld.length === 0) return entry[column];
    return { ...values, ...Object.fromEntries(withheld.map((name) => [name, WITHHELD_VALUE])) };
  };
  return {
    ...entry,
    // When the old values were written is unknown, unless they say so.
    row_old: admitted('row_old', null),
    row_new: admitted('row_new', entry.changed_at),
  };
}

import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonRecord } from '@shared/core/json-column';
import { GOAL_READINGS, parseLinkedKeys } from '@shared/goals/progress';
import { subjectOf } from '@shared/health/health-scopes';
import { requiresHealthPolicy } from '@shared/health/health-tables';
import { WITHHELD_VALUE } from '@shared/sdk/health-consent';
import type { MirrorRow } from '../store/rows';
import { admitHealthRow, leavesEveryRow } from './admission';
import type { HealthState } from './health-state';
import { deniedScopes } from './sharing';

const GOALS = 'client_goals';

/** The columns among `values` that may not be read now. `whole` is the row that they belong to. */
function withheldColumns(
  state: HealthState,
  table: string,
  whole: MirrorRow,
  values: UnknownRecord,
  actor: string,
): readonly string[] {
  const columns = Object.keys(values);
  // A row that is no longer here could be that of anybody who withdrew.
  const isUnclear = !subjectOf(table, whole) && deniedScopes(state).size > 0;
  if (table === GOALS) {
    const isWithheld = parseLinkedKeys(textOrNull(whole.linked_metric_keys)).some(
      (metric_key) => !admitHealthRow(state, 'metric_entries', { ...whole, metric_key }, actor),
    );
    return isUnclear || isWithheld ? columns.filter((column) => GOAL_READINGS.has(column)) : [];
  }
  const left = isUnclear ? null : admitHealthRow(state, table, whole, actor);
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
  currentRow: (table: string, id: string) => MirrorRow | null,
): MirrorRow {
  const table = textOrNull(entry.table_name) ?? '';
  if (leavesEveryRow(state) || !(requiresHealthPolicy(table) || table === GOALS)) return entry;
  const id = textOrNull(jsonRecord(entry.primary_key).id) ?? textOrNull(entry.primary_key) ?? '';
  // An update logs only what it changed, which doesn't tell whose row it is.
  const current = currentRow(table, id);

  const admitted = (column: 'row_old' | 'row_new', updated_at: unknown): unknown => {
    const values = jsonRecord(entry[column]);
    // Admission lets deleted rows pass, as nobody reads them; their logged values are read.
    const whole = { ...current, id, updated_at, ...values, deleted_at: null };
    const withheld = withheldColumns(state, table, whole, values, actor);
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

import { textOrNull } from '@shared/core/guards';
import { parseLinkedKeys } from '@shared/goals/progress';
import { subjectOf } from '@shared/health/health-scopes';
import { repeatsReadings, withoutReadings } from '@shared/health/health-tables';
import type { MirrorRow } from '../store/rows';
import { admitHealthRow } from './admission';
import type { HealthState } from './health-state';
import { deniedScopes } from './sharing';

export type StoredRow = (table: string, id: string) => MirrorRow | null;

/** The metrics whose values the row repeats. */
const metricsOf = (row: MirrorRow, storedRow: StoredRow): readonly unknown[] =>
  row.habit_id
    ? [storedRow('habits', String(row.habit_id))?.metric_key]
    : parseLinkedKeys(textOrNull(row.linked_metric_keys));

/** `admitHealthRow` for any table: a coaching row stays, without what its client no longer shares. */
export function admitRow(
  state: HealthState,
  table: string,
  row: MirrorRow,
  actor: string,
  storedRow: StoredRow,
): MirrorRow | null {
  if (!repeatsReadings(table)) return admitHealthRow(state, table, row, actor);
  if (!deniedScopes(state).has(subjectOf(table, row))) return row;
  const isWithheld = metricsOf(row, storedRow).some(
    (metric_key) => !admitHealthRow(state, 'metric_entries', { ...row, metric_key }, actor),
  );
  return isWithheld ? withoutReadings(table, row) : row;
}

import { isRecord, textOrNull } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { parseLinkedKeys } from '@shared/goals/progress';
import { subjectOf } from '@shared/health/health-scopes';
import { repeatsReadings, withoutReadings } from '@shared/health/health-tables';
import { embedsOf } from '@shared/sdk/schema/references';
import type { MirrorRow } from '../store/rows';
import { admitHealthRow } from './admission';
import type { HealthState } from './health-state';
import { deniedScopes } from './sharing';

/** With a day, the row as it was then. */
export type StoredRow = (table: string, id: string, day?: string | null) => MirrorRow | null;

/** The metrics whose values the row repeats. A habit may have become another since its day. */
const metricsOf = (row: MirrorRow, storedRow: StoredRow): readonly unknown[] =>
  row.habit_id
    ? [storedRow('habits', String(row.habit_id), dateOnly(row.scheduled_date))?.metric_key]
    : parseLinkedKeys(textOrNull(row.linked_metric_keys));

/** `admitHealthRow` for any table, and for the rows that the server sends inside this one. */
export function admitRow(
  state: HealthState,
  table: string,
  row: MirrorRow,
  actor: string,
  storedRow: StoredRow,
): MirrorRow | null {
  const left = repeatsReadings(table)
    ? withoutWithheld(state, table, row, actor, storedRow)
    : admitHealthRow(state, table, row, actor);
  const admit = (part: string, rows: readonly unknown[]) =>
    rows.filter(isRecord).flatMap((each) => admitRow(state, part, each, actor, storedRow) ?? []);
  const parts = Object.entries(embedsOf(table)).flatMap(([member, [part]]) => {
    const rows = left?.[member];
    return Array.isArray(rows) ? [[member, admit(part, rows)] as const] : [];
  });
  return left && parts.length > 0 ? { ...left, ...Object.fromEntries(parts) } : left;
}

/** A coaching row stays, without the measurements that its client no longer shares. */
function withoutWithheld(
  state: HealthState,
  table: string,
  row: MirrorRow,
  actor: string,
  storedRow: StoredRow,
): MirrorRow {
  if (!deniedScopes(state).has(subjectOf(table, row))) return row;
  const isWithheld = metricsOf(row, storedRow).some(
    (metric_key) => !admitHealthRow(state, 'metric_entries', { ...row, metric_key }, actor),
  );
  return isWithheld ? withoutReadings(table, row) : row;
}

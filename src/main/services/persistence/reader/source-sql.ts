import { isRecord } from '@shared/core/guards';
import { DAILY_MIRROR_SOURCES, isDailyMirrorKey } from '@shared/metrics/daily-mirror';
import type { TableName } from '@shared/sdk/generated/tables';
import type { AnySelection } from './query';
import type { ReaderStore } from './reader-store';
import { listedValues, selectedPeople } from './where-sql';

/**
 * What a statement selects from. The store redirects `metric_entries` to the daily view, which is
 * several times slower and differs only for the keys with cached days. Naming the schema opts out.
 */
export function sourceSql(table: TableName, { where }: AnySelection): string {
  const keys = table === 'metric_entries' ? listedValues(where?.metric_key) : null;
  return keys && !keys.some(isDailyMirrorKey) ? `main."${table}"` : `"${table}"`;
}

function leavesOutSensors({ where }: AnySelection): boolean {
  const condition = where?.source_type;
  if (!isRecord(condition) || !Array.isArray(condition.notIn)) return false;
  const excluded = new Set(condition.notIn);
  return DAILY_MIRROR_SOURCES.every((source) => excluded.has(source));
}

/** The same for a statement that runs exactly as written. */
export const exactSourceSql = (
  store: ReaderStore,
  table: TableName,
  selection: AnySelection,
): string => store.readSourceOf(table, selectedPeople(selection), leavesOutSensors(selection));

import { isRecord } from '@shared/core/guards';
import {
  DAILY_MIRROR_SOURCES,
  isDailyMirrorKey,
  isDailyMirrorSource,
} from '@shared/metrics/daily-mirror';
import type { TableName } from '@shared/sdk/schema/tables';
import type { AnySelection } from './query';
import type { ReaderStore } from './reader-store';
import { listedValues, selectedPeople } from './where-sql';

/** Cached days, and the readings that they replace, all come from sensors. */
function leavesOutSensors({ where }: AnySelection): boolean {
  const condition = where?.source_type;
  const listed = listedValues(condition);
  if (listed) return !listed.some(isDailyMirrorSource);
  if (!isRecord(condition) || !Array.isArray(condition.notIn)) return false;
  const excluded = new Set(condition.notIn);
  return DAILY_MIRROR_SOURCES.every((source) => excluded.has(source));
}

/**
 * What a statement selects from. For `metric_entries` that is the daily view, which is several times
 * slower, only where the selection has cached days.
 */
export function sourceSql(store: ReaderStore, table: TableName, selection: AnySelection): string {
  const source = store.readSourceOf(table, selectedPeople(selection), leavesOutSensors(selection));
  const keys = table === 'metric_entries' ? listedValues(selection.where?.metric_key) : null;
  return keys && !keys.some(isDailyMirrorKey) ? `main."${table}"` : source;
}

import { isDailyMirrorKey } from '@shared/metrics/daily-mirror';
import type { TableName } from '@shared/sdk/generated/tables';
import type { AnySelection } from './query';
import { listedValues } from './where-sql';

/**
 * What a statement selects from. The store redirects `metric_entries` to the daily view, which is
 * several times slower and differs only for the keys with cached days. Naming the schema opts out.
 */
export function sourceSql(table: TableName, { where }: AnySelection): string {
  const keys = table === 'metric_entries' ? listedValues(where?.metric_key) : null;
  return keys && !keys.some(isDailyMirrorKey) ? `main."${table}"` : `"${table}"`;
}

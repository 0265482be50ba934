import { registerDailyStamp } from '../daily-metrics/timestamp';
import { registerSdkQueryFunctions } from '../query/query-functions';
import type { StoreDatabase } from '../store/connection';

/**
 * Every function that a statement, an index or a check of this database may call. A connection
 * needs them before anything else: `qvd_daily_stamp` is used in an index of `metric_entries`.
 */
export function registerSqlFunctions(db: StoreDatabase): void {
  registerDailyStamp(db);
  registerSdkQueryFunctions(db);
}

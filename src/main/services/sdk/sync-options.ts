import { sensorKeys } from '@shared/metrics/catalogue';
import { EMPTY_CHANGE_SET, type SyncChangeSet } from '@shared/sdk/change-set';

/** What a pull asks for. The last five options concern `metric_entries` alone. */
export interface SyncOptions {
  /** Where the previous page ended. */
  readonly cursor?: string;
  readonly limit?: number;
  readonly includeSoftDeleted?: boolean;
  readonly sensorHistoryDays?: number;
  readonly sourceDayProtocol?: string;
  readonly trainingPulseProtocol?: string;
  readonly metricWindowProtocol?: string;
  readonly omitMetricKeys?: readonly string[];
}

/** Tables whose rows are too many or too large for the windows: they are told to read again. */
export const ROWLESS_SYNC_TABLES: ReadonlySet<string> = new Set([
  'audit_log',
  'client_analytics',
  'workout_session_sets',
  'workout_session_exercises',
]);

export function rendererSyncPayload(table: string, changes: SyncChangeSet): SyncChangeSet {
  return ROWLESS_SYNC_TABLES.has(table) ? EMPTY_CHANGE_SET : changes;
}

/**
 * Raw sensor readings would fill the mirror: the server keeps back what it hands out as finished
 * daily values, and sends the rest for the last 90 days only.
 */
export const SENSOR_MIRROR_SYNC_OPTIONS = {
  sensorHistoryDays: 90,
  sourceDayProtocol: 'source-days-v2',
  trainingPulseProtocol: 'training-pulse-v1',
  metricWindowProtocol: 'metric-window-v1',
  omitMetricKeys: sensorKeys,
} as const satisfies SyncOptions;

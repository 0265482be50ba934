import { sensorKeys } from '@shared/metrics/catalogue';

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

/**
 * Raw sensor readings would fill the mirror: the server keeps back what it serves as finished daily
 * values, and sends the rest for the last 90 days only.
 */
export const SENSOR_MIRROR_SYNC_OPTIONS = {
  sensorHistoryDays: 90,
  sourceDayProtocol: 'source-days-v2',
  trainingPulseProtocol: 'training-pulse-v1',
  metricWindowProtocol: 'metric-window-v1',
  omitMetricKeys: sensorKeys,
} as const satisfies SyncOptions;

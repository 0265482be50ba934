import type { DailySample } from '@shared/metrics/daily-fold';
import type { MetricDailyProjectedRow } from '../persistence/daily-metrics/projected-row';
import type { MetricEntry } from './window-reader';

/** A raw reading, or a cached day of readings. */
export type SensorRow = MetricEntry &
  Partial<Pick<MetricDailyProjectedRow, `__dailyMirror${string}` & keyof MetricDailyProjectedRow>>;

/** A row as the daily fold takes it; null for one without a time or a number. */
export function dailySampleOf(row: SensorRow): DailySample | null {
  const { measured_at: timestamp, value_number: value } = row;
  if (row.deleted_at || !timestamp || typeof value !== 'number') return null;
  return {
    timestamp,
    createdAt: row.created_at,
    value,
    sourceType: row.source_type ?? null,
    sourceId: row.source_id ?? null,
    civilDay: row.__dailyMirrorDay,
    sampleCount: row.__dailyMirrorCount,
    meanWeight: row.__dailyMirrorAggregation === 'avg' ? row.__dailyMirrorCount : undefined,
    latestValue: row.__dailyMirrorLastValue,
  };
}

import { noonOfZonedDay } from '@shared/days/zoned-clock';
import { dailyAggFor } from '@shared/metrics/catalogue';
import {
  DAILY_MIRROR_ROW_PREFIX,
  type DailyMirrorKey,
  type DailyMirrorScope,
  type DailyMirrorSource,
} from '@shared/metrics/daily-mirror';
import { sha256 } from '../../sha256';
import type { MetricDailyProjectedRow } from './projected-row';

/** One source's finished value of one civil day. */
export interface MetricSourceDay {
  readonly day: string;
  readonly value: number;
  /** The day's last raw value. */
  readonly lastValue: number | null;
  /** Raw readings that the value summarises. */
  readonly count: number;
  readonly sourceType: DailyMirrorSource;
  readonly sourceId: string | null;
  readonly sourceName?: string;
  /** Every source type that contributed. */
  readonly sourceTypes: readonly DailyMirrorSource[];
}

/** The server's response for one client and one range of days. */
export interface MetricDailySnapshot {
  readonly from: string;
  /** First day after the range. */
  readonly to: string;
  /** Time zone of the client, in which the days were computed. */
  readonly subject_timezone: string;
  /** When the server computed the values: the newer evidence wins. */
  readonly as_of: string;
  /** Keys that this viewer may not see. */
  readonly withheld: readonly string[];
  /** Has an entry for every key that was requested, also for one without any day. */
  readonly days: Readonly<Partial<Record<DailyMirrorKey, readonly MetricSourceDay[]>>>;
}

/** A key's daily values in the shape of metric entries. */
export function projectedRow(
  scope: DailyMirrorScope,
  subject: string,
  key: DailyMirrorKey,
  day: MetricSourceDay,
  snapshot: MetricDailySnapshot,
): MetricDailyProjectedRow {
  const noon = noonOfZonedDay(day.day, snapshot.subject_timezone);
  if (!noon) throw new Error('Daily mirror day has no place in time');
  const identity = [scope.companyId, subject, key, day.day, day.sourceType, day.sourceId];
  const digest = sha256(JSON.stringify(identity)).slice(0, 32);
  return {
    id: `${DAILY_MIRROR_ROW_PREFIX}${digest}`,
    user_id: subject,
    company_id: scope.companyId,
    metric_key: key,
    measured_at: noon.toISOString(),
    value_number: day.value,
    source_type: day.sourceType,
    source_id: day.sourceId,
    ...(day.sourceName !== undefined && { source_name: day.sourceName }),
    deleted_at: null,
    updated_at: snapshot.as_of,
    __dailyMirror: true,
    __dailyMirrorDay: day.day,
    __dailyMirrorCount: day.count,
    __dailyMirrorAggregation: dailyAggFor(key),
    __dailyMirrorLastValue: day.lastValue,
    __dailyMirrorSourceTypes: [...day.sourceTypes],
  };
}

import type { TimeSeriesPoint } from '@shared/analytics/client-analytics';
import { DAY_MS } from '@shared/days/civil-day';
import type { ClientDay } from '@shared/days/client-day';
import { instantMs } from '@shared/days/client-day';
import { aggregateDailyHealth, type DailySample } from '@shared/metrics/daily-fold';
import { isDailyMirrorSource } from '@shared/metrics/daily-mirror';
import { isNightMetricKey } from '@shared/metrics/day-keys';
import { compareNewestEntryFirst } from '@shared/metrics/newest-entry';
import { isWholeDay } from '@shared/metrics/whole-days';
import { isLiveConsent, isMediaScope } from '@shared/sdk/health-consent';
import { dailySampleOf, type SensorRow } from '../../metrics/daily-sample';
import type { Where } from '../../persistence/reader/query';
import type { JobReads } from '../job-reads';
import { inCompany, type Subject } from './consistency-rows';
import { isoInstant, type Timed } from './time-spans';

/** A measurement as analytics see it: placed by when it was measured, not by when it was stored. */
export interface ProgressEntry extends Timed {
  readonly metricId: string | null;
  readonly metricKey: string | null;
  readonly value: number | null;
  /** Null for an entry without a number. */
  readonly sample: DailySample | null;
  /** Made by the client or a trainer, not by a sensor. */
  readonly isOwn: boolean;
}

/** Oldest first. */
export function progressEntriesOf(rows: readonly SensorRow[]): ProgressEntry[] {
  return rows
    .flatMap((row) => {
      const at = instantMs(row.measured_at);
      return at === null ? [] : { at, row };
    })
    .sort((a, b) => a.at - b.at || compareNewestEntryFirst(b.row, a.row))
    .map(({ at, row }) => ({
      at,
      metricId: row.metric_id ?? null,
      metricKey: row.metric_key ?? null,
      value: row.value_number ?? null,
      sample: dailySampleOf(row),
      isOwn: !isDailyMirrorSource(row.source_type),
    }));
}

/** One value for each whole day, oldest first, so that a corrected typing mistake is forgotten. */
export function valuesOverTime(
  metricKey: string,
  entries: readonly ProgressEntry[],
  { timeZone, today }: ClientDay,
): TimeSeriesPoint[] {
  const samples = entries.flatMap(({ sample }) => sample ?? []);
  return aggregateDailyHealth(samples, metricKey, timeZone)
    .filter(({ day }) => isWholeDay(metricKey, day, today))
    .map(({ day, value }) => ({ date: `${day}T12:00:00.000Z`, value }));
}

/** The first day's night began on the evening before. A cached day is whole. */
const beganBefore = ({ metricKey, sample }: ProgressEntry): boolean =>
  isNightMetricKey(metricKey ?? '') && !sample?.civilDay;

/** A client's measurements since the start of a day, oldest first. A failed query gives none. */
export async function readProgressEntries(
  reads: JobReads,
  clientId: string,
  since: number,
  narrowed: Where<'metric_entries'> = {},
): Promise<ProgressEntry[]> {
  const where = {
    ...narrowed,
    user_id: clientId,
    measured_at: { gte: isoInstant(since - DAY_MS / 2) },
  };
  // Page by page: an older server leaves all raw sensor readings in the mirror.
  const read = reads.run((reader) => reader.collect('metric_entries', { where }));
  const entries = progressEntriesOf(await reads.orEmpty('metric_entries', read));
  return entries.filter((entry) => entry.at >= since || beganBefore(entry));
}

/** Whether the client shares any kind of measurement, and whether any is kept back. */
export async function measurementSharing(reads: JobReads, subject: Subject) {
  const where = { user_id: subject.clientId, ...inCompany(subject) };
  const rows = await reads.rows('health_data_consent', where);
  const consents = rows.filter(({ category }) => !isMediaScope(category ?? ''));
  const shared = new Set(consents.filter(isLiveConsent).map(({ category }) => category));
  const sharesAny = shared.size > 0;
  const withholdsAny = !sharesAny || consents.some(({ category }) => !shared.has(category));
  return { sharesAny, withholdsAny };
}

import { instantMs } from '@shared/days/client-day';
import { isDailyMirrorSource } from '@shared/metrics/daily-mirror';
import type { TableRow } from '@shared/sdk/table-row';
import type { Where } from '../../persistence/reader/query';
import type { JobReads } from '../job-reads';
import { isoInstant, type Timed } from './time-spans';

/** A measurement as analytics see it: placed by when it was measured, not by when it was stored. */
export interface ProgressEntry extends Timed {
  readonly metricId: string | null;
  readonly metricKey: string | null;
  readonly value: number | null;
  /** Made by the client or a trainer, not by a sensor. */
  readonly isOwn: boolean;
}

/** Oldest first. */
export function progressEntriesOf(rows: readonly TableRow<'metric_entries'>[]): ProgressEntry[] {
  const entries = rows.flatMap((row) => {
    const at = instantMs(row.measured_at);
    if (at === null) return [];
    return {
      at,
      metricId: row.metric_id ?? null,
      metricKey: row.metric_key ?? null,
      value: row.value_number ?? null,
      isOwn: !isDailyMirrorSource(row.source_type),
    };
  });
  return entries.sort((a, b) => a.at - b.at);
}

/** A client's measurements since an instant, oldest first. A failed query gives none. */
export async function readProgressEntries(
  reads: JobReads,
  clientId: string,
  since: number,
  narrowed: Where<'metric_entries'> = {},
): Promise<ProgressEntry[]> {
  const where = { ...narrowed, user_id: clientId, measured_at: { gte: isoInstant(since) } };
  // Page by page: an older server leaves all raw sensor readings in the mirror.
  const read = reads.run((reader) => reader.collect('metric_entries', { where }));
  return progressEntriesOf(await reads.orEmpty('metric_entries', read));
}

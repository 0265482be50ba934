import { groupBy } from '@shared/core/group-by';
import { isFiniteNumber, isText } from '@shared/core/guards';
import { isoMonday } from '@shared/days/civil-day';
import { localDayKey } from '@shared/metrics/day-keys';
import { compareNewestEntryFirst } from '@shared/metrics/newest-entry';
import { inTurns, sortInTurns } from './in-turns';
import type { AiRecord } from './read-session';

export const RESOLUTIONS = ['raw', 'day', 'week', 'month'] as const;
type Resolution = (typeof RESOLUTIONS)[number];

const BUCKET_START = {
  day: (day: string) => day,
  week: isoMonday,
  month: (day: string) => `${day.slice(0, 7)}-01`,
};

export const metricKeysOf = (records: readonly AiRecord[]) =>
  [...groupBy(records, ({ row }) => String(row.metric_key))]
    .map(([metric_key, entries]) => {
      const times = entries.map(({ row }) => row.measured_at).filter(isText);
      return {
        metric_key,
        unit: entries.find(({ row }) => row.unit)?.row.unit ?? null,
        count: entries.length,
        first_measured_at: times.reduce((a, b) => (b < a ? b : a), times[0] ?? ''),
        last_measured_at: times.reduce((a, b) => (b > a ? b : a), ''),
      };
    })
    .sort((a, b) => a.metric_key.localeCompare(b.metric_key));

/**
 * Oldest first. Buckets are kept apart by source, since two devices that count the same steps must
 * not be added up.
 */
export async function metricSeries(
  records: readonly AiRecord[],
  resolution: Resolution,
  zone: string,
): Promise<readonly unknown[]> {
  const unsorted = records.map(({ row }) => ({
    measured_at: String(row.measured_at),
    created_at: String(row.created_at),
    value: row.value_number ?? row.value_boolean ?? row.value_text ?? null,
    unit: row.unit ?? null,
    source: row.source_name ?? row.source_type ?? null,
  }));
  const sorted = await sortInTurns(unsorted, (a, b) => compareNewestEntryFirst(b, a));
  const readings = sorted.map(({ created_at: _, ...reading }) => reading);
  if (resolution === 'raw') return readings;

  const buckets = new Map<string, { start: string; source: unknown; values: number[] }>();
  for await (const slice of inTurns(readings)) {
    for (const { measured_at, value, source } of slice) {
      if (!isFiniteNumber(value)) continue;
      const start = BUCKET_START[resolution](localDayKey(measured_at, zone));
      const bucket = buckets.get(`${start} ${source}`) ?? { start, source, values: [] };
      bucket.values.push(value);
      buckets.set(`${start} ${source}`, bucket);
    }
  }
  return [...buckets.values()].map(({ values, ...bucket }) => {
    const sum = values.reduce((a, b) => a + b);
    return {
      ...bucket,
      count: values.length,
      sum,
      mean: sum / values.length,
      min: values.reduce((a, b) => Math.min(a, b)),
      max: values.reduce((a, b) => Math.max(a, b)),
      last: values.at(-1),
    };
  });
}

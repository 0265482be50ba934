import { compareText } from '@shared/core/compare-text';
import { groupBy } from '@shared/core/group-by';
import { isFiniteNumber, isText, textOrNull } from '@shared/core/guards';
import { mean, sum } from '@shared/core/numbers';
import { isoMonday } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { dailyAggFor, metricUnitFor } from '@shared/metrics/catalogue';
import { createDailyHealthAccumulator } from '@shared/metrics/daily-fold';
import { dayKeyFnFor } from '@shared/metrics/day-keys';
import { canonicalMetricKey, storedMetricKey } from '@shared/metrics/keys';
import { compareNewestEntryFirst } from '@shared/metrics/newest-entry';
import { isWholeDay } from '@shared/metrics/whole-days';
import { inTurns, sortInTurns } from './in-turns';
import { type AiRecord, once } from './read-session';

export const RESOLUTIONS = ['raw', 'day', 'week', 'month'] as const;
type Resolution = (typeof RESOLUTIONS)[number];

const BUCKET_START = {
  day: (day: string) => day,
  week: isoMonday,
  month: (day: string) => `${day.slice(0, 7)}-01`,
};

/** Of entries, and of the company's metrics: of its own ones, only these tell the name and the unit. */
export const metricKeysOf = (records: readonly AiRecord[]) =>
  [...groupBy(records, ({ row }) => storedMetricKey(canonicalMetricKey(String(row.metric_key))))]
    .map(([metric_key, entries]) => {
      const times = entries.map(({ row }) => row.measured_at).filter(isText);
      return {
        metric_key,
        name: entries.find(({ row }) => row.name)?.row.name ?? null,
        unit: metricUnitFor(metric_key) ?? entries.find(({ row }) => row.unit)?.row.unit ?? null,
        count: times.length,
        first_measured_at: times.reduce((a, b) => (b < a ? b : a), times[0] ?? ''),
        last_measured_at: times.reduce((a, b) => (b > a ? b : a), ''),
      };
    })
    .sort((a, b) => a.metric_key.localeCompare(b.metric_key));

/** Oldest first. Days, their totals and the means are those of the screens, whichever sources they come from. */
export async function metricSeries(
  metricKey: string,
  records: readonly AiRecord[],
  resolution: Resolution,
  zone: string,
): Promise<readonly unknown[]> {
  const unsorted = records.map(({ row }) => ({
    measured_at: String(row.measured_at),
    created_at: String(row.created_at),
    sourceId: textOrNull(row.source_id),
    sourceType: textOrNull(row.source_type),
    value: row.value_number ?? row.value_boolean ?? row.value_text ?? null,
    unit: metricUnitFor(metricKey) ?? row.unit ?? null,
    source: row.source_name ?? row.source_type ?? null,
  }));
  const sorted = await sortInTurns(unsorted, (a, b) => compareNewestEntryFirst(b, a));
  if (resolution === 'raw')
    return sorted.map(({ created_at: _, sourceId: __, sourceType: ___, ...reading }) => reading);

  /** With each whole day's one value, so that a day with many readings weighs no more than another. */
  const buckets = new Map<string, { readonly values: number[]; readonly days: number[] }>();
  const bucketOf = (day: string) =>
    once(buckets, BUCKET_START[resolution](day), () => ({ values: [], days: [] }));
  const isAddedUp = dailyAggFor(metricKey) === 'sum';
  const dayOf = dayKeyFnFor(metricKey, zone);
  const today = todayInZone(zone);
  const total = createDailyHealthAccumulator(metricKey, zone);
  for await (const slice of inTurns(sorted))
    for (const { measured_at: timestamp, created_at: createdAt, value, ...reading } of slice) {
      if (!isFiniteNumber(value)) continue;
      if (!isAddedUp) bucketOf(dayOf(timestamp)).values.push(value);
      total.add({ timestamp, createdAt, value, ...reading });
    }
  for (const { day, value } of total.points()) {
    const { values, days } = bucketOf(day);
    if (resolution === 'day' || isWholeDay(metricKey, day, today)) days.push(value);
    if (isAddedUp) values.push(value);
  }

  const inOrder = [...buckets].sort(([a], [b]) => compareText(a, b));
  return inOrder.map(([start, { values, days }]) => ({
    start,
    count: values.length,
    sum: sum(values),
    mean: mean(days),
    min: values.reduce((a, b) => Math.min(a, b)),
    max: values.reduce((a, b) => Math.max(a, b)),
    last: values.at(-1),
  }));
}

import {
  METRIC_DETAIL_ENTRY_LIMIT,
  type MetricDetailArgs,
  type MetricDetailEntry,
  type MetricDetailKeySeries,
  type MetricDetailResult,
} from '@shared/activity/metric-detail';
import { addDays, earlierDay } from '@shared/days/civil-day';
import { resolveMetricDetailPage } from '@shared/metrics/display';
import { allKeysFor, canonicalMetricKey } from '@shared/metrics/keys';
import { compareMetricInstantsDescending } from '@shared/metrics/metric-window';
import { createNightStages, isNightStageKey } from '@shared/metrics/night-stages';
import { healthSourceDisplayName } from '@shared/metrics/source-names';
import { dailySampleOf, type SensorRow } from '../../metrics/daily-sample';
import type { ClientFrame } from '../client-frame';
import { dayOfReading, localReadings } from './local-readings';
import { metricConsent, type Viewer } from './viewer';

export const emptySeries = (metricKey: string): MetricDetailKeySeries => ({
  metricKey,
  daily: [],
  entries: [],
  sources: [],
  latestAt: null,
  latestSourceId: null,
});

const sourceName = (row: SensorRow) =>
  row.source_name || healthSourceDisplayName(row.source_id) || row.source_type;

export const entryOf = (
  row: SensorRow,
  metricKey: string,
  timeZone: string,
): MetricDetailEntry => ({
  id: row.id,
  metricKey,
  measuredAt: row.measured_at ?? '',
  day: dayOfReading(row, metricKey, timeZone),
  value: row.value_number ?? null,
  valueBoolean: row.value_boolean ?? null,
  sourceType: row.source_type ?? '',
  sourceId: row.source_id ?? null,
  notes: row.notes ?? null,
});

/** Adds readings to a series; one that it holds already is replaced. */
export function withReadings(
  series: MetricDetailKeySeries,
  rows: readonly SensorRow[],
  timeZone: string,
): MetricDetailKeySeries {
  const { metricKey } = series;
  const added = rows.map((row) => entryOf(row, metricKey, timeZone));
  const entries = [
    ...new Map([...series.entries, ...added].map((entry) => [entry.id, entry])).values(),
  ]
    .sort((a, b) => compareMetricInstantsDescending(a.measuredAt, b.measuredAt))
    .slice(0, METRIC_DETAIL_ENTRY_LIMIT);
  return {
    ...series,
    entries,
    sources: [...new Set([...series.sources, ...rows.flatMap((row) => sourceName(row) || [])])],
    latestAt: entries[0]?.measuredAt ?? null,
    latestSourceId: entries[0]?.sourceId ?? series.latestSourceId,
  };
}

/** The first or last that the mirror holds of a key, also before the days that were asked for. */
const outermostReading = (
  { reader, userId }: ClientFrame,
  key: string,
  sources: readonly string[] | undefined,
  measured_at: 'asc' | 'desc',
): SensorRow | null =>
  reader.first('metric_entries', {
    where: {
      user_id: userId,
      metric_key: { in: allKeysFor(key) },
      source_type: { in: sources },
      measured_at: { not: null },
    },
    orderBy: { measured_at },
  });

/** The page of a metric from the mirror alone. */
export async function buildMetricDetail(
  client: ClientFrame,
  viewer: Viewer,
  { metricKey, dailyOnly }: Pick<MetricDetailArgs, 'metricKey' | 'dailyOnly'>,
  days: number,
): Promise<MetricDetailResult> {
  const { today, timeZone } = client;
  const page = resolveMetricDetailPage(metricKey);
  const own = page?.highlightKey ?? canonicalMetricKey(metricKey);
  // Its days alone do without the others of its page, such as the phases of a night.
  const { primaryKey, keys: shownKeys } =
    page && !dailyOnly ? page : { primaryKey: own, keys: [own] };
  const consentTo = (key: string) => metricConsent(client, viewer, key).consent;
  // One girth may have been logged by hand, and the others not.
  const withheld = shownKeys.every((key) => consentTo(key).withheld);
  const nightStages = createNightStages(timeZone);
  const seriesOf = async (key: string) => {
    const { sources } = metricConsent(client, viewer, key);
    const asked = addDays(client.lastKnownDay, -days);
    // For its latest value, however old that is.
    const last = dailyOnly ? outermostReading(client, key, sources, 'desc') : null;
    const from = last ? earlierDay(dayOfReading(last, key, timeZone), asked) : asked;
    const readings = await localReadings(client, key, from, sources);
    const first = readings.truncated
      ? readings.rows.at(-1)
      : outermostReading(client, key, sources, 'asc');
    const stage = isNightStageKey(key) ? nightStages(key) : null;
    for (const row of stage ? readings.rows : []) stage?.add(dailySampleOf(row));
    return {
      series: withReadings({ ...emptySeries(key), daily: readings.daily }, readings.rows, timeZone),
      stage,
      firstDay: first ? dayOfReading(first, key, timeZone) : null,
      truncated: readings.truncated,
    };
  };
  const keys: Awaited<ReturnType<typeof seriesOf>>[] = [];
  // One after the other: side by side they would all read in the same turn of the event loop.
  for (const key of withheld ? [] : shownKeys) {
    keys.push(await seriesOf(key));
  }
  viewer.assertCurrent();
  return {
    primaryKey,
    secondaryKey: page?.secondaryKey ?? null,
    pageId: page?.pageId ?? null,
    profileId: page?.profileId ?? null,
    // Only now are all stages known.
    keys: keys.map(({ series, stage }) => (stage ? { ...series, daily: stage.points() } : series)),
    ...consentTo(primaryKey),
    withheld,
    today,
    timeZone,
    coverageStart: keys.flatMap(({ firstDay }) => firstDay ?? []).sort()[0] ?? null,
    truncated: keys.some(({ truncated }) => truncated),
    source: 'mirror',
  };
}

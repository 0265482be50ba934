/*
 * Reads the sleep stages of one night from the server, page after page, and turns the rows into
 * detail entries. Consent is settled before any request goes out, and the viewer is checked again
 * once the last page is in, before anything is returned. A single page that reports something
 * withheld empties the whole result, so a night is never shown in part for that reason.
 */
import type { MetricDetailEntry, NightStagesArgs } from '@shared/activity/metric-detail';
import { addDays } from '@shared/days/civil-day';
import { noonOfZonedDay } from '@shared/days/zoned-clock';
import { bareMetricKey, canonicalMetricKey } from '@shared/metrics/keys';
import { METRIC_DISPLAY_PAGES } from '@shared/metrics/pages';
import type { MetricEntry } from '../../metrics/window-reader';
import type { ClientFrame } from '../client-frame';
import { entryOf } from './local-detail';
import type { MetricSources } from './metric-sources';
import { metricConsent, type Viewer } from './viewer';

/** Every stage of one night, from the server. A page holds only those of the last few weeks. */
export async function loadNightStages(
  sources: MetricSources,
  client: ClientFrame,
  viewer: Viewer,
  { night }: Pick<NightStagesArgs, 'night'>,
): Promise<MetricDetailEntry[]> {
  const { primaryKey, stageKeys } = METRIC_DISPLAY_PAGES.sleep;
  if (metricConsent(client, viewer, primaryKey).sources) return [];
  // Noon to noon keeps a night in one piece: 11 August runs from 12:00 on the 10th to 12:00 on the
  // 11th, in the client's zone.
  const noonOf = (day: string) => noonOfZonedDay(day, client.timeZone)?.toISOString() ?? '';
  const pages = sources.fetchWindow({
    subject: client.userId,
    keys: stageKeys.map(bareMetricKey),
    from: noonOf(addDays(night, -1)),
    to: noonOf(night),
  });
  const rows: MetricEntry[] = [];
  for await (const { data, withheld } of pages) {
    if (withheld.length > 0) return [];
    rows.push(...data.filter((row) => !row.deleted_at));
  }
  viewer.assertCurrent();
  return rows.map((row) => entryOf(row, canonicalMetricKey(row.metric_key ?? ''), client.timeZone));
}

/** A metric's page: from the mirror first, completed from the server only where the mirror falls short. */
import {
  METRIC_DETAIL_DEFAULT_DAYS,
  METRIC_DETAIL_MAX_DAYS,
  type MetricDetailArgs,
  type MetricDetailResult,
} from '@shared/activity/metric-detail';
import { compareText } from '@shared/core/compare-text';
import { clamp } from '@shared/core/numbers';
import { addDays } from '@shared/days/civil-day';
import { todayInZone } from '@shared/days/client-day';
import { metricDefinition } from '@shared/metrics/catalogue';
import { isDailyMirrorKey } from '@shared/metrics/daily-mirror';
import { bareMetricKey, isBooleanMetric } from '@shared/metrics/keys';
import { logger } from '../../../logger';
import type { RecentMetricEntries } from '../../metrics/recent-entries';
import type { ClientFrame } from '../client-frame';
import { buildMetricDetail, emptySeries, withReadings } from './local-detail';
import { isOmittedKey, type MetricSources } from './metric-sources';
import type { StaffMetricDaily } from './staff-metric-daily';
import { metricConsent, type Viewer } from './viewer';

/** One request's worth. The chart needs none, and an older night is loaded when it is opened. */
const RAW_SLEEP_DAYS = 31;

/** What people type or invent is never pruned, so the mirror has all of it. */
const keyIsServerBacked = (key: string): boolean =>
  (metricDefinition(key)?.metricClass ?? 'D') !== 'D';

const bareKeysOf = ({ keys }: MetricDetailResult): string[] =>
  keys.map(({ metricKey }) => bareMetricKey(metricKey));

/**
 * A key that the server refuses loses its local values too; the primary key makes the whole page
 * fail.
 */
function withRefusals(detail: MetricDetailResult, refused: readonly string[]): MetricDetailResult {
  const isRefused = (key: string) => refused.includes(bareMetricKey(key));
  if (isRefused(detail.primaryKey))
    return { ...detail, keys: [], withheld: true, consent: 'notShared' };
  return {
    ...detail,
    keys: detail.keys.map((series) =>
      isRefused(series.metricKey) ? emptySeries(series.metricKey) : series,
    ),
  };
}

function mergeServerDaily(
  local: MetricDetailResult,
  payload: StaffMetricDaily,
  askedKeys: readonly string[],
): MetricDetailResult {
  const detail = withRefusals(local, payload.withheld);
  if (detail.withheld) return { ...detail, coverageStart: null, source: 'server' };
  const keys = detail.keys.map((series) => {
    const key = bareMetricKey(series.metricKey);
    const points =
      askedKeys.includes(key) && !payload.withheld.includes(key) ? payload.series[key] : [];
    const overlaid = [
      ...series.daily,
      ...(points ?? []).map((point) => ({ ...point, sampleCount: 0 })),
    ];
    const daily = [...new Map(overlaid.map((point) => [point.day, point])).values()];
    return { ...series, daily: daily.sort((a, b) => compareText(a.day, b.day)) };
  });
  const points = keys.flatMap(({ daily }) => daily);
  const fromServer = points.filter(({ sampleCount }) => sampleCount === 0);
  const firstDays = [
    ...fromServer.map(({ day }) => day),
    ...(detail.coverageStart ? [detail.coverageStart] : []),
  ];
  const withServer = fromServer.length === points.length ? 'server' : 'mixed';
  return {
    ...detail,
    keys,
    coverageStart: firstDays.sort()[0] ?? null,
    source: fromServer.length ? withServer : 'mirror',
  };
}

function warnOnTimezoneDrift(mirrorZone: string, serverZone: string, clientId: string): void {
  if (!serverZone || serverZone === mirrorZone) return;
  logger.warn(
    `[MetricDetail] subject timezone drift for ${clientId}: the mirror buckets days in ${mirrorZone}, the server reports ${serverZone}. Merged day keys come from both — the local profile row is stale until the next sync.`,
  );
}

const NO_ENTRIES: RecentMetricEntries = { entries: [], withheld: [], truncated: false };

/** The single readings of keys of which the mirror holds neither these nor cached days. */
async function rawEntriesOf(
  sources: MetricSources,
  clientId: string,
  asked: readonly string[],
  days: number,
): Promise<RecentMetricEntries> {
  const wanted = asked.filter((key) => isOmittedKey(key) && !isDailyMirrorKey(key));
  if (wanted.length === 0) return NO_ENTRIES;
  return sources
    .fetchRawEntries(clientId, wanted, days)
    .catch(() => ({ entries: [], withheld: [], truncated: true }));
}

function withRawEntries(merged: MetricDetailResult, raw: RecentMetricEntries): MetricDetailResult {
  const keys = merged.keys.map((series) => {
    const own = raw.entries.filter((row) => row.metric_key === bareMetricKey(series.metricKey));
    return withReadings(series, own, merged.timeZone);
  });
  return { ...merged, keys, truncated: merged.truncated || raw.truncated };
}

async function completeFromServer(
  sources: MetricSources,
  client: ClientFrame,
  viewer: Viewer,
  local: MetricDetailResult,
  { days, dailyOnly }: { readonly days: number; readonly dailyOnly: boolean | undefined },
): Promise<MetricDetailResult> {
  const reachesBack =
    local.coverageStart !== null && local.coverageStart <= addDays(local.today, -days);
  // The server refuses what isn't shared as a whole, with what was logged by hand.
  const asked = local.keys.flatMap(({ metricKey }) =>
    keyIsServerBacked(metricKey) && !metricConsent(client, viewer, metricKey).sources
      ? bareMetricKey(metricKey)
      : [],
  );
  if (asked.length === 0 || (reachesBack && !asked.some(isOmittedKey))) return local;
  const reach = local.pageId === 'sleep' ? Math.min(days, RAW_SLEEP_DAYS) : days;
  const [payload, raw] = await Promise.all([
    sources.fetchDaily(client.userId, asked, days),
    dailyOnly ? NO_ENTRIES : rawEntriesOf(sources, client.userId, asked, reach),
  ]);
  warnOnTimezoneDrift(local.timeZone, payload.subject_timezone, client.userId);
  const completed = withRawEntries(mergeServerDaily(local, payload, asked), raw);
  return withRefusals(completed, [...payload.withheld, ...raw.withheld]);
}

async function loadWholeDetail(
  sources: MetricSources,
  client: ClientFrame,
  viewer: Viewer,
  args: Pick<MetricDetailArgs, 'metricKey' | 'days' | 'dailyOnly'>,
): Promise<MetricDetailResult> {
  const { userId } = client;
  const days = clamp(
    Math.floor(args.days ?? METRIC_DETAIL_DEFAULT_DAYS),
    1,
    METRIC_DETAIL_MAX_DAYS,
  );
  const build = () => {
    // Cached days can't be recomputed, so their zone counts while it differs from the profile's.
    const timeZone = sources.dailyMirrorTimeZone(userId) ?? client.timeZone;
    const frame = { ...client, timeZone, today: todayInZone(timeZone, client.now) };
    return buildMetricDetail(frame, viewer, args, days);
  };

  let local = await build();
  if (bareKeysOf(local).some(isDailyMirrorKey)) {
    const refresh = sources.ensureDailyMirror(userId, days);
    if (local.keys.some(({ daily }) => daily.length > 0)) {
      refresh.catch(() => {});
    } else {
      await refresh.finally(viewer.assertCurrent);
      local = await build();
    }
  }
  if (local.timeZone !== client.timeZone || viewer.userId === userId) return local;
  // The latest value is among the cached days, and a newer one is announced when it arrives.
  const isLatestCached =
    args.dailyOnly &&
    bareKeysOf(local).every(isDailyMirrorKey) &&
    local.keys.some(({ daily }) => daily.length > 0) &&
    sources.hasDailyMirror(userId, addDays(local.today, -1));
  if (isLatestCached) return local;

  // Offline the page stays usable with what the mirror has, and says that readings are missing.
  const detail = await completeFromServer(sources, client, viewer, local, {
    days,
    dailyOnly: args.dailyOnly,
  }).catch(() => ({
    ...local,
    truncated: true,
  }));
  viewer.assertCurrent();
  return detail;
}

export async function loadMetricDetail(
  sources: MetricSources,
  client: ClientFrame,
  viewer: Viewer,
  args: Pick<MetricDetailArgs, 'metricKey' | 'days' | 'dailyOnly'>,
): Promise<MetricDetailResult> {
  const detail = await loadWholeDetail(sources, client, viewer, args);
  // An answer of yes or no has no daily value.
  if (!args.dailyOnly || isBooleanMetric(detail.primaryKey)) return detail;
  return { ...detail, keys: detail.keys.map((series) => ({ ...series, entries: [] })) };
}

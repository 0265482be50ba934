/*
 * Two ways of asking the main process for one metric of a client. The page's hook asks for as many
 * days as its timeframe needs, while the tile's query always asks for the month's span with
 * `dailyOnly` set. They keep separate cache keys, so neither answer replaces the other, but share
 * the viewer and the stale time.
 */
import { METRIC_BAND_RULE } from '@shared/metrics/band';
import { type MetricTimeframeId, metricTimeframe } from '@shared/metrics/timeframes';
import { ipcQueryFn, useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { useQuery } from '@/lib/query/view-query';
import { currentViewer, METRIC_STALE_MS } from '../lib/metric-request';

/** The timeframe, the one before it, and enough days for the first drawn day to have a band. */
export const metricDetailDaysFor = (timeframeId: string, offset: number): number =>
  2 * metricTimeframe(timeframeId).days +
  METRIC_BAND_RULE.windowDays +
  (timeframeId === 'week' ? 7 * Math.max(0, offset) : 0);

/**
 * The ids may still be missing: the query then stays disabled, and the empty strings merely
 * satisfy the request's type. Stepping a week back to offset 2 asks for 14 more days than offset
 * 0.
 */
export const useMetricDetail = (
  clientUserId: Id,
  metricKey: Id,
  timeframeId: MetricTimeframeId,
  offset: number,
  enabled = true,
) =>
  useIpcQuery(
    queryKeys.clientActivity.metricDetail(clientUserId, metricKey, timeframeId, offset),
    () =>
      ipc.clientActivity.metricDetail({
        clientUserId: clientUserId ?? '',
        metricKey: metricKey ?? '',
        ...currentViewer(),
        days: metricDetailDaysFor(timeframeId, offset),
      }),
    { enabled: enabled && Boolean(clientUserId && metricKey), staleTime: METRIC_STALE_MS },
  );

/** The month's page as far as its latest value needs it. */
export const metricTileQuery = (clientUserId: string, metricKey: string) => ({
  queryKey: queryKeys.clientActivity.metricTile(clientUserId, metricKey),
  queryFn: ipcQueryFn(() =>
    ipc.clientActivity.metricDetail({
      clientUserId,
      metricKey,
      ...currentViewer(),
      days: metricDetailDaysFor('month', 0),
      dailyOnly: true,
    }),
  ),
  staleTime: METRIC_STALE_MS,
});

/**
 * Doesn't check the ids itself, so a caller without them has to pass `enabled` as false.
 */
export const useMetricTile = (clientUserId: string, metricKey: string, enabled = true) =>
  useQuery({ ...metricTileQuery(clientUserId, metricKey), enabled });

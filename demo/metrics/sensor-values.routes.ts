/*
 * Answers three staff requests for a client's readings: finished days for each source, finished
 * days over all sources, and raw entries page by page. Each checks its query first, then lets
 * `sharedReadings` apply access and consent and sort the rows, and shapes what is left. Keys that
 * the client withholds are named in the answer instead of failing it.
 */
import { METRIC_DETAIL_MAX_DAYS } from '@shared/activity/metric-detail';
import { groupBy } from '@shared/core/group-by';
import { isOneOf } from '@shared/core/guards';
import { DAY_MS, daysBetween, isDayKey } from '@shared/days/civil-day';
import { dayInZonePlus } from '@shared/days/client-day';
import { aggregateDailyHealth } from '@shared/metrics/daily-fold';
import { isDailyMirrorKey, isDailyMirrorSource } from '@shared/metrics/daily-mirror';
import { dayKeyFnFor } from '@shared/metrics/day-keys';
import { allKeysFor } from '@shared/metrics/keys';
import {
  isHeartRateKey,
  METRIC_WINDOW_LIMITS,
  METRIC_WINDOW_PROTOCOL,
} from '@shared/metrics/metric-window';
import { badRequest } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';
import { sampleOf, sharedReadings } from './shared-readings';

/**
 * A missing parameter gives no keys, and stray commas give no empty ones: 'steps,,weight' yields
 * two.
 */
const keysOf = (query: URLSearchParams): string[] =>
  (query.get('keys') ?? '').split(',').filter(Boolean);

/** One finished value for each day and source. The rows are of one key, oldest first. */
function sourceDays(key: string, rows: readonly Row[], zone: string) {
  const dayOf = dayKeyFnFor(key, zone);
  const sensed = rows.filter((row) => isDailyMirrorSource(row.source_type));
  // One group for each day and source, so that watch and phone on the same day stay apart.
  const groups = groupBy(sensed, (row) =>
    [dayOf(String(row.measured_at)), row.source_type, row.source_id].join(),
  );
  return [...groups.values()].flatMap((group) => {
    const samples = group.map(sampleOf);
    // The rows come oldest first, so this is the newest reading of the day from that source.
    const last = samples.at(-1);
    return aggregateDailyHealth(samples, key, zone).map(({ day, value, sampleCount }) => ({
      day,
      value,
      last_value: last?.value,
      count: sampleCount,
      source_type: last?.sourceType,
      source_id: last?.sourceId,
      source_name: group.at(-1)?.source_name,
    }));
  });
}

/** The sensor readings that a pull leaves out: as finished days, or raw for a window of time. */
export const routes: RouteFamily = (parts) => [
  route(
    'GET /api/v2/staff/clients/:clientId/metric-daily-mirror',
    ({ request: { query }, params, caller }) => {
      const [keys, from, to] = [keysOf(query), query.get('from'), query.get('to')];
      // `to` itself is left out below, so the 1st of January to the 1st of February is 31 days and
      // still allowed.
      if (!isDayKey(from) || !isDayKey(to) || daysBetween(from, to) > 31)
        throw badRequest('Invalid range');
      if (!keys.every(isDailyMirrorKey)) throw badRequest('Unsupported keys');
      const { zone, withheld, rows } = sharedReadings(parts, caller, params.clientId, keys);
      // The result is built from the rows, so a key without readings is absent rather than empty.
      const days = [...groupBy(rows, (row) => String(row.metric_key))].map(([key, ofKey]) => [
        key,
        sourceDays(key, ofKey, zone).filter(({ day }) => day >= from && day < to),
      ]);
      return json({
        protocol: query.get('protocol') === 'source-days-v2' ? 'source-days-v2' : 'source-days-v1',
        subject_timezone: zone,
        as_of: parts.database.clock.stamp(),
        withheld,
        days: Object.fromEntries(days),
      });
    },
  ),

  route(
    'GET /api/v2/staff/clients/:clientId/metric-daily',
    ({ request: { query }, params, caller }) => {
      const [keys, days] = [keysOf(query), Number(query.get('days'))];
      if (keys.length === 0) throw badRequest('keys is required');
      if (!Number.isInteger(days) || days < 1 || days > METRIC_DETAIL_MAX_DAYS)
        throw badRequest('Invalid days');
      // The asked keys are added to those that `allKeysFor` gives, because `withheld` is matched
      // against the asked keys while the rows may carry one of the others.
      const { zone, withheld, rows } = sharedReadings(
        parts,
        caller,
        params.clientId,
        keys.flatMap((key) => [key, ...allKeysFor(key)]),
      );
      const from = dayInZonePlus(zone, -days);
      const shared = keys.filter((key) => !withheld.includes(key));
      const series = shared.map((key) => {
        const samples = rows
          .filter((row) => isOneOf(allKeysFor(key), row.metric_key))
          .map(sampleOf);
        const points = aggregateDailyHealth(samples, key, zone).filter(({ day }) => day >= from);
        return [key, points.map(({ day, value }) => ({ day, value }))];
      });
      return json({
        series: Object.fromEntries(series),
        withheld: keys.filter((key) => withheld.includes(key)),
        subject_timezone: zone,
      });
    },
  ),

  route(
    'GET /api/v2/staff/clients/:clientId/metric-entries/window',
    ({ request: { query }, params, caller }) => {
      const [keys, from, to] = [keysOf(query), query.get('from') ?? '', query.get('to') ?? ''];
      const [start, end] = [Date.parse(from), Date.parse(to)];
      // Written as a negation so that a time that cannot be parsed is refused too: its NaN makes
      // the comparisons false.
      if (!(end > start && end - start <= METRIC_WINDOW_LIMITS.days * DAY_MS))
        throw badRequest('Invalid window');
      if (keys.length > METRIC_WINDOW_LIMITS.keys || keys.some(isHeartRateKey))
        throw badRequest('Unsupported keys');
      const { withheld, rows } = sharedReadings(parts, caller, params.clientId, keys);
      const inWindow = rows.filter((row) => {
        const at = Date.parse(String(row.measured_at));
        // An entry exactly at `to` belongs to the next window, so adjoining windows share none.
        return at >= start && at < end;
      });
      // The cursor is a position in the sorted window; a missing one starts at 0.
      const offset = Number(query.get('cursor')) || 0;
      // A missing or zero limit falls back to the largest page. With cursor 200, limit 100 and a
      // cap that allows it, `next` is 300; a window of 250 entries then has no more, and the
      // cursor is null.
      const next =
        offset + Math.min(Number(query.get('limit')) || Infinity, METRIC_WINDOW_LIMITS.rows);
      const has_more = next < inWindow.length;
      return json({
        protocol: METRIC_WINDOW_PROTOCOL,
        from,
        to,
        data: inWindow.slice(offset, next),
        has_more,
        withheld,
        cursor: has_more ? String(next) : null,
      });
    },
  ),
];

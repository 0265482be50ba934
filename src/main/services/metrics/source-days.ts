/** Fetches and checks the server's finished values for each day and source. */
import { isDayKey } from '@shared/days/civil-day';
import { startOfZonedDay } from '@shared/days/zoned-clock';
import {
  DAILY_MIRROR_KEYS,
  DAILY_MIRROR_SOURCES,
  DAILY_MIRROR_V2_KEYS,
  type DailyMirrorKey,
} from '@shared/metrics/daily-mirror';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { z } from 'zod';
import type { MetricDailySnapshot } from '../persistence/daily-metrics/snapshot';
import { resolveEndpoint } from '../server-address';
import { fetchMetrics } from './metric-fetch';
import { type MetricReadContext, serverUrl } from './read-context';

/**
 * Goes out with the first request and is compared with the reply's `protocol`. A reply with
 * another value, or with none, is read as version 1.
 */
const PROTOCOL_V2 = 'source-days-v2';
const TIMEOUT_MS = 20_000;

export interface DayRange {
  readonly from: string;
  /** The first day after the range. */
  readonly to: string;
}

export class SourceDaysNotOffered extends Error {}

const sourceType = z.enum(DAILY_MIRROR_SOURCES);

/**
 * Missing and null fields both become null, while an empty `source_name` is dropped altogether.
 * `sourceTypes` starts with the row's own type and has no duplicates: type `a` with the list `b,
 * a` gives `a, b`.
 */
const sourceDay = z
  .object({
    day: z.string().refine(isDayKey),
    value: z.number(),
    last_value: z.number().nullish(),
    count: z.int().positive(),
    source_type: sourceType,
    source_id: z.string().nullish(),
    source_name: z.string().nullish(),
    source_types: z.array(sourceType).optional(),
  })
  .transform((day) => ({
    day: day.day,
    value: day.value,
    lastValue: day.last_value ?? null,
    count: day.count,
    sourceType: day.source_type,
    sourceId: day.source_id ?? null,
    ...(day.source_name ? { sourceName: day.source_name } : {}),
    sourceTypes: [...new Set([day.source_type, ...(day.source_types ?? [])])],
  }));

const response = z.object({
  protocol: z.unknown().optional(),
  subject_timezone: z.string(),
  // The cache compares evidence times to the nanosecond and takes no more digits.
  as_of: z.iso.datetime({ offset: true }).transform((time) => time.replace(/(\.\d{9})\d+/, '$1')),
  withheld: z.array(z.string()),
  days: z.record(z.string(), z.array(sourceDay)),
});

/** Throws for a response that is malformed or strays outside what was asked for. */
export function parseMetricDailyMirror(body: unknown, { from, to }: DayRange): MetricDailySnapshot {
  // `protocol` is taken out here so that it doesn't end up in the snapshot.
  const { protocol, days, ...snapshot } = response.parse(body);
  const keys: readonly DailyMirrorKey[] =
    protocol === PROTOCOL_V2 ? DAILY_MIRROR_V2_KEYS : DAILY_MIRROR_KEYS;
  const asked = new Set<string>(keys);
  // Each key, shared or withheld, must belong to the reply's version, and each day must lie from
  // `from` up to but not including `to`, compared as strings. Both ends must also have a start in
  // the subject's time zone.
  const isSound =
    [...Object.keys(days), ...snapshot.withheld].every((key) => asked.has(key)) &&
    Object.values(days).every((list) => list.every(({ day }) => day >= from && day < to)) &&
    [from, to].every((day) => startOfZonedDay(day, snapshot.subject_timezone));
  if (!isSound) throw new Error('Invalid daily mirror response');
  // A withheld key gets no entry, even if the reply has days for it, whereas a shared key without
  // days gets an empty list. Readers can thus tell "not shared" from "no values".
  const shared = keys.filter((key) => !snapshot.withheld.includes(key));
  return {
    ...snapshot,
    from,
    to,
    days: Object.fromEntries(shared.map((key) => [key, days[key] ?? []])),
  };
}

/**
 * Asks for version 2 first and repeats the request with the version 1 keys only after a 400. Any
 * other failure ends the call at once.
 */
export async function fetchSourceDays(
  context: MetricReadContext,
  subject: string,
  range: DayRange,
): Promise<MetricDailySnapshot> {
  const path = resolveEndpoint(ApiEndpoints.staffClientMetricDailyMirror, { user_id: subject });
  // One limit for both requests and for reading the body.
  const signal = AbortSignal.timeout(TIMEOUT_MS);
  // Both requests use the same signal, so the second has only what the first left: after 15
  // seconds, 5 remain.
  const ask = (query: Record<string, string>) =>
    fetchMetrics(
      `${serverUrl(context, path)}?${new URLSearchParams({ ...query, ...range })}`,
      signal,
    );

  let reply = await ask({ protocol: PROTOCOL_V2, keys: DAILY_MIRROR_V2_KEYS.join(',') });
  // An older server, which supports only version 1.
  if (reply.status === 400) reply = await ask({ keys: DAILY_MIRROR_KEYS.join(',') });
  if (reply.ok) return parseMetricDailyMirror(await reply.json(), range);
  // A 404 or 405 gets an error class of its own, so a caller can tell a server without this
  // endpoint from one that failed, say with a 500.
  const Failure = reply.status === 404 || reply.status === 405 ? SourceDaysNotOffered : Error;
  throw new Failure(`Daily mirror unavailable (${reply.status})`);
}

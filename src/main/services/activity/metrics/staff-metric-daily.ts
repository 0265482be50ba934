/*
 * Asks the server for the daily values of a client's metrics in one request and checks the shape
 * of the answer. The read context is captured before the request and checked again once the body
 * is in, ahead of the status and the payload. A refused status and an unusable body both end in
 * the same error class, which carries the status.
 */
import { METRIC_DETAIL_MAX_DAYS } from '@shared/activity/metric-detail';
import { clamp } from '@shared/core/numbers';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { z } from 'zod';
import { fetchMetrics } from '../../metrics/metric-fetch';
import { captureMetricReadContext, serverUrl } from '../../metrics/read-context';
import { resolveEndpoint } from '../../server-address';

export const STAFF_METRIC_DAILY_MAX_KEYS = 20;
const STAFF_METRIC_DAILY_MAX_DAYS = METRIC_DETAIL_MAX_DAYS;
const METRIC_DAILY_TIMEOUT_MS = 20_000;

export class MetricDailyApiError extends Error {
  override readonly name = 'MetricDailyApiError';

  constructor(
    message: string,
    readonly status: number,
  ) {
    super(message);
  }
}

/**
 * A value that isn't a number becomes null and its day is dropped, so one bad value doesn't cost
 * the series. A `day` that isn't a string still fails the whole payload.
 */
const dayPoints = z
  .array(z.object({ day: z.string(), value: z.number().nullable().catch(null) }))
  .transform((points) =>
    points.flatMap(({ day, value }) => (value === null ? [] : { day, value })),
  );

const payload = z.object({
  /** By bare key. */
  series: z.record(z.string(), dayPoints),
  withheld: z.array(z.string()),
  subject_timezone: z.string().catch(''),
});

export type StaffMetricDaily = z.output<typeof payload>;

/** The server's value for each day, of keys or days that the mirror doesn't hold. */
export async function fetchStaffMetricDaily(
  clientUserId: string,
  bareKeys: readonly string[],
  days: number,
): Promise<StaffMetricDaily> {
  const { context, assertCurrent } = captureMetricReadContext();
  if (bareKeys.length === 0) throw new MetricDailyApiError('keys is required', 400);
  // Keys past the twentieth are left out without an error. A request for 0.5 days is floored to 0
  // and then raised to 1.
  const query = new URLSearchParams({
    keys: bareKeys.slice(0, STAFF_METRIC_DAILY_MAX_KEYS).join(','),
    days: String(clamp(Math.floor(days), 1, STAFF_METRIC_DAILY_MAX_DAYS)),
  });
  const path = resolveEndpoint(ApiEndpoints.staffClientMetricDaily, { user_id: clientUserId });
  const response = await fetchMetrics(
    `${serverUrl(context, path)}?${query}`,
    AbortSignal.timeout(METRIC_DAILY_TIMEOUT_MS),
  );
  // A body that isn't JSON becomes null here, so a failed status is still reported as that status.
  // With a good status, null fails the schema below.
  const body: unknown = await response.json().catch(() => null);
  assertCurrent();
  if (!response.ok) throw new MetricDailyApiError(`API ${response.status}`, response.status);
  const { data } = payload.safeParse(body);
  if (!data) throw new MetricDailyApiError('malformed metric-daily payload', response.status);
  return data;
}

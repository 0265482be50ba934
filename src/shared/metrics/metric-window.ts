/** The protocol by which raw readings that the mirror omits are read from the server. */
import { instantMs } from '../days/client-day';

export const METRIC_WINDOW_PROTOCOL = 'metric-window-v1';

export const METRIC_WINDOW_LIMITS = {
  days: 92,
  keys: 64,
  pages: 50,
  rows: 1000,
  bytes: 2 * 1024 * 1024,
} as const;

/** Heart rate has a protocol of its own. */
export const isHeartRateKey = (key: string): boolean =>
  ['heart_rate', 'heart_rate_bpm', 'health.heart_rate'].includes(key);

/** Newest first, by instant and not by text; unreadable instants come last. */
export const compareMetricInstantsDescending = (
  a: string | null | undefined,
  b: string | null | undefined,
): number =>
  a === b
    ? 0
    : (instantMs(b) ?? Number.MIN_SAFE_INTEGER) - (instantMs(a) ?? Number.MIN_SAFE_INTEGER);

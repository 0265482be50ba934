import { isText } from '../core/guards';
import { canonicalMetricKey } from './keys';

export const METRIC_BANDS_MAX_KEYS = 24;

export interface MetricBandKey {
  readonly requestedKey: string;
  readonly metricKey: string;
}

/** The keys of a band request. Pages and main process both use it, so their cache keys agree. */
export function normaliseMetricBandKeys(keys: readonly unknown[]): MetricBandKey[] {
  return keys
    .filter(isText)
    .filter((key) => key.trim() !== '')
    .map((requestedKey) => ({ requestedKey, metricKey: canonicalMetricKey(requestedKey.trim()) }))
    .filter(
      (key, index, all) => all.findIndex((other) => other.metricKey === key.metricKey) === index,
    )
    .slice(0, METRIC_BANDS_MAX_KEYS);
}

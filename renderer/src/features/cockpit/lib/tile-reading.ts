/*
 * Reduces a metric's detail to what a tile can show: a value with its day, or the reason why there
 * is none.
 */
import type { MetricDetailResult } from '@shared/activity/metric-detail';
import { isMeanOfDay } from '@shared/metrics/daily-fold';
import { canonicalMetricKey, isBooleanMetric } from '@shared/metrics/keys';

export type TileReading =
  | {
      readonly kind: 'reading';
      readonly day: string;
      readonly value: number | boolean;
      readonly isMean: boolean;
    }
  | { readonly kind: 'notShared' | 'unknown' | 'failed' | 'noData' };

function latestReading({ keys, today }: MetricDetailResult, key: string) {
  const series = keys.find(({ metricKey }) => canonicalMetricKey(metricKey) === key);
  // A yes/no metric is read from its single entries, latest measurement first. Entries without an
  // answer, without a readable time or from a day after `today` drop out.
  const [answer] = (isBooleanMetric(key) ? (series?.entries ?? []) : [])
    .flatMap(({ day, valueBoolean: value, measuredAt }) =>
      value === null ? [] : { day, value, at: Date.parse(measuredAt) },
    )
    .filter(({ day, at }) => day && day <= today && !Number.isNaN(at))
    .sort((a, b) => b.at - a.at);
  // `answer` is an object, so a reading of `false` counts as well.
  if (answer) return { ...answer, isMean: false };
  // Relies on ascending days: with 1, 2 and 4 March and `today` on the 3rd, it takes the 2nd.
  const latest = series?.daily.findLast(({ day }) => day <= today);
  return latest && { ...latest, isMean: isMeanOfDay(key, latest) };
}

/** Neither a refusal of consent nor a failed query is reported as "no data". */
export function tileReading(detail: MetricDetailResult, metricKey: string): TileReading {
  const { withheld, consent, consentCategory } = detail;
  const latest = withheld ? undefined : latestReading(detail, canonicalMetricKey(metricKey));
  if (latest) {
    const { day, value, isMean } = latest;
    return { kind: 'reading', day, value, isMean };
  }
  // A reading that was found has already been returned, so consent decides only when there is
  // none.
  if (withheld || (consentCategory && (consent === 'notShared' || consent === 'unknown'))) {
    return { kind: consent === 'unknown' ? 'unknown' : 'notShared' };
  }
  return { kind: detail.truncated ? 'failed' : 'noData' };
}

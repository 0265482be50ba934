/*
 * Picks the figures above a chart from its buckets, which must run oldest first. Gaps are dropped,
 * and the first, last and best of what remains supply the current value, its difference and the
 * chosen reference. The mean of the days is passed in, as buckets may hold sums.
 */
import type { MetricBucket, MetricHeadReference, MetricSeriesHead } from './series';

type ValuedBucket = MetricBucket & { readonly value: number };

const hasValue = (bucket: MetricBucket): bucket is ValuedBucket => bucket.value !== null;

/** The bucket with the highest value; of equal ones the first. Null when none has a value. */
export function bestBucketIndex(buckets: readonly MetricBucket[]): number | null {
  // Without values this is -Infinity, which no bucket matches, so the index is -1 and the result
  // null.
  const best = Math.max(...buckets.filter(hasValue).map(({ value }) => value));
  const index = buckets.findIndex(({ value }) => value === best);
  return index < 0 ? null : index;
}

export function seriesHead(
  reference: MetricHeadReference,
  buckets: readonly MetricBucket[],
  meanOfDays: number | null,
): MetricSeriesHead {
  const valued = buckets.filter(hasValue);
  const [first] = valued;
  const current = valued.at(-1);
  // The index of the best counts within `valued`, not `buckets`.
  const references: Record<MetricHeadReference, { value: number | null; x?: string } | undefined> =
    {
      period_mean: { value: meanOfDays },
      band_centre: { value: current?.band.centre ?? null },
      first,
      best: valued[bestBucketIndex(valued) ?? 0],
    };
  return {
    reference,
    referenceValue: references[reference]?.value ?? null,
    referenceDay: references[reference]?.x ?? null,
    secondaryValue: current?.secondaryValue ?? null,
    currentValue: current?.value ?? null,
    currentDay: current?.x ?? '',
    deltaToFirst: current && first ? current.value - first.value : null,
  };
}

import { addDays, eachDay, isoMonday, isoWeekNumber } from '../days/civil-day';
import { twoDigits } from '../text/clock-text';
import type { MetricBucket } from './series';
import type { MetricTimeframe } from './timeframes';

export type BucketRange = Pick<MetricBucket, 'x' | 'label' | 'end'>;

function isoWeekLabel(day: string): string {
  // A week belongs to the year of its Thursday.
  const year = addDays(isoMonday(day), 3).slice(0, 4);
  return `${year}-W${twoDigits(isoWeekNumber(day))}`;
}

const LABELS: Readonly<Record<MetricTimeframe['bucket'], (day: string) => string>> = {
  day: (day) => day,
  week: isoWeekLabel,
  month: (day) => day.slice(0, 7),
};

/** Cuts a range into buckets, oldest first. The outer weeks or months are clipped to the range. */
export function bucketRanges(
  start: string,
  end: string,
  kind: MetricTimeframe['bucket'],
): BucketRange[] {
  const ranges = new Map<string, BucketRange>();
  for (const day of eachDay(start, end)) {
    const label = LABELS[kind](day);
    ranges.set(label, { x: ranges.get(label)?.x ?? day, label, end: day });
  }
  return [...ranges.values()];
}

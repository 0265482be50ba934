/** Plain statistics. Whatever has no basis is null. */
import { groupBy } from '@shared/core/group-by';
import { isFiniteNumber } from '@shared/core/guards';
import { mean } from '@shared/core/numbers';
import { type DayValue, linearSlopePerDay } from '@shared/goals/pace';
import { metricPercentile } from '@shared/metrics/band';

type Maybe = number | null | undefined;

export const ISO_WEEKDAYS = [1, 2, 3, 4, 5, 6, 7] as const;

export const known = (values: readonly Maybe[]): number[] => values.filter(isFiniteNumber);

export const meanOf = (values: readonly Maybe[]): number | null => mean(known(values));

export const medianOf = (values: readonly Maybe[]): number | null =>
  metricPercentile(
    known(values).sort((a, b) => a - b),
    50,
  );

export const minus = (a: Maybe, b: Maybe): number | null =>
  isFiniteNumber(a) && isFiniteNumber(b) ? a - b : null;

/** `part` in percent of `whole`. */
export const share = (part: Maybe, whole: Maybe): number | null =>
  isFiniteNumber(part) && whole ? (100 * part) / whole : null;

/** One value for each day that has any, oldest first. */
export function dailyMeans<Item extends { readonly day: string }>(
  items: readonly Item[],
  value: (item: Item) => Maybe,
): DayValue[] {
  return [...groupBy(items, ({ day }) => day)]
    .flatMap(([day, ofDay]) => known([meanOf(ofDay.map(value))]).map((value) => ({ day, value })))
    .sort((a, b) => a.day.localeCompare(b.day));
}

/** The change over so many days. A line through two points is not a trend. */
export function trendOf(series: readonly DayValue[], days = 1): number | null {
  const slope = series.length < 3 ? null : linearSlopePerDay(series);
  return slope === null ? null : slope * days;
}

/** A request names no language in which a sentence could be written. */
export const NO_NOTE = '';

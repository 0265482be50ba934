/** Food is logged, with or without a plan, while a client is coached, and not on a day off. */
import { coversDay, type DayTerm } from '../days/day-term';
import { type NutritionOverrideRow, nutritionOverrideOn } from './nutrition-day';

/**
 * Whether a client is expected to log on a day. `terms` are the days on which their contracts bind,
 * undefined for one that isn't known; where none is, it could be any day.
 */
export function loggingExpectation(
  terms: readonly (DayTerm | null | undefined)[],
  overrides: readonly NutritionOverrideRow[],
): (day: string) => boolean {
  const known = terms.filter((term) => term !== undefined);
  const isCoached = (day: string) =>
    known.length === 0 || known.some((term) => coversDay(term, day));
  return (day) => isCoached(day) && nutritionOverrideOn(overrides, day)?.mode !== 'skip';
}

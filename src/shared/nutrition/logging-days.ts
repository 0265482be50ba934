/** Food is logged, with or without a plan, while a client is coached, and not on a day off. */
import type { DayTerm } from '../days/day-term';
import { type NutritionOverrideRow, nutritionOverrideOn } from './nutrition-day';
import { isUnderContract } from './plan-terms';

/** Whether a client is expected to log on a day. `terms` are those of their contracts. */
export function loggingExpectation(
  terms: readonly (DayTerm | null | undefined)[],
  overrides: readonly NutritionOverrideRow[],
): (day: string) => boolean {
  return (day) =>
    isUnderContract(terms, day) && nutritionOverrideOn(overrides, day)?.mode !== 'skip';
}

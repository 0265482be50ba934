import { ROUNDING } from '../core/numbers';

/** A day is on target within this share of it, above or below. */
export const NUTRITION_TARGET_BAND = 0.03;

export type BandSide = 'within' | 'over' | 'under';

/** Where an amount is around its target; the band's edges belong to it. Null without a basis. */
export function nutritionBandSide(
  actual: number | null | undefined,
  target: number | null | undefined,
  band = NUTRITION_TARGET_BAND,
): BandSide | null {
  if (!Number.isFinite(actual) || !Number.isFinite(target)) return null;
  const [amount, goal] = [Number(actual), Number(target)];
  if (goal === 0) return null;
  if (Math.abs(amount - goal) <= (band + ROUNDING) * Math.abs(goal)) return 'within';
  return amount > goal ? 'over' : 'under';
}

/*
 * Condenses workout, nutrition and supplement adherence into one figure and keeps the parts behind
 * it.
 */
import type { ClientAnalytics } from '@shared/analytics/client-analytics';
import { sessionCompletion } from '@shared/analytics/session-completion';
import { sum } from '@shared/core/numbers';

/** The weighted mean over the active plans that have been followed or not; null without any. */
export function computeAdherence({
  hasWorkoutPlan,
  workout,
  nutrition,
  supplements,
}: ClientAnalytics) {
  const candidates = [
    ['workouts', 'dumbbell', 1, hasWorkoutPlan, sessionCompletion(workout).rate],
    ['nutrition', 'cutlery', 1, nutrition.activePlans > 0, nutrition.adherence.rate],
    ['supplements', 'bottle', 0.5, supplements.activeSupplements > 0, supplements.adherence.rate],
  ] as const;
  // A plan without a numeric rate is left out rather than counted as 0.
  const parts = candidates.flatMap(([name, icon, weight, isActive, value]) =>
    isActive && typeof value === 'number' ? [{ name, icon, weight, value }] : [],
  );
  // Dividing by the weights present keeps the scale: 80, 60 and 100 give (80 + 60 + 50) / 2.5 =
  // 76; without supplements, 140 / 2 = 70.
  const weights = sum(parts.map(({ weight }) => weight));
  const weighted = weights ? sum(parts.map(({ value, weight }) => value * weight)) / weights : null;
  // `hasPlan` looks at all candidates, so it can be true while `weighted` is null.
  return { parts, weighted, hasPlan: candidates.some(([, , , isActive]) => isActive) };
}

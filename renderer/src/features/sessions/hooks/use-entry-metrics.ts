import { resolveEffectiveMetricKeys } from '@shared/training/metric-schema';
import type { ExercisePrescription } from '@shared/training/prescription';
import { useExerciseDetails } from '@/features/exercises/hooks/use-exercise-catalog';
import { useClientMetricOverride } from '@/features/workouts/hooks/use-client-metric-override';
import type { Id } from '@/lib/query/keys/key';

/** What the sets of an exercise are planned in for a client, and the exercise's own schema. */
export function useEntryMetrics(
  clientId: Id,
  exerciseId: Id,
  { metricKeys }: ExercisePrescription,
  isKnown = true,
) {
  const enabled = isKnown && !metricKeys;
  const own = useClientMetricOverride(clientId, exerciseId, { enabled }).data;
  const [exercise] = useExerciseDetails([exerciseId], true).exercises;
  const schema = exercise?.metricsSchema;
  return { keys: resolveEffectiveMetricKeys(metricKeys, own, schema), schema };
}

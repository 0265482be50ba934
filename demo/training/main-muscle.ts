import type { UnknownRecord } from '@shared/core/guards';
import {
  muscleEngagementId,
  muscleEngagementPercent,
  parseMuscleEngagementEntries,
} from '@shared/exercises/muscle-entries';
import { muscleGroupOfMuscleId } from '@shared/training/muscle-taxonomy';

/** The group that an exercise engages most, to which all of its sets are counted. */
export function mainMuscleGroup(exercise: UnknownRecord | undefined): string | undefined {
  const [main = {}] = parseMuscleEngagementEntries(exercise?.j_muscle_engagements).toSorted(
    (a, b) => muscleEngagementPercent(b) - muscleEngagementPercent(a),
  );
  return muscleGroupOfMuscleId(muscleEngagementId(main) ?? '')?.key;
}

import { isSameJson } from '@shared/core/canonical-json';
import {
  type ExercisePrescription,
  parsePrescription,
  serializePrescription,
} from '@shared/training/prescription';
import type { SetPrescription } from '@shared/training/set-prescription';
import {
  type WorkoutOccurrenceSaveInput,
  type WorkoutOccurrenceTarget,
  workoutPrescriptionsForDate,
} from '@shared/training/workout-occurrence';

/** The edited prescriptions, by the id of their plan row. */
export type OccurrenceEdits = Readonly<Record<string, ExercisePrescription>>;

type PlanRow = WorkoutOccurrenceTarget['exercises'][number]['row'];

const datedOf = ({ override, identity }: WorkoutOccurrenceTarget) =>
  workoutPrescriptionsForDate(override?.payload, identity.workoutId) ?? {};

/** The day's own targets where it has some, else the plan's. */
export const loadedPrescription = (target: WorkoutOccurrenceTarget, row: PlanRow) =>
  parsePrescription(datedOf(target)[row.id] ?? row.prescription);

/** The edits with one more. Where it only takes back an earlier one, the row has none. */
export function withEdit(
  target: WorkoutOccurrenceTarget,
  edits: OccurrenceEdits,
  row: PlanRow,
  edited: ExercisePrescription,
): OccurrenceEdits {
  const { [row.id]: _, ...others } = edits;
  const [now, loaded] = [edited, loadedPrescription(target, row)].map(serializePrescription);
  return isSameJson(now, loaded) ? others : { ...others, [row.id]: edited };
}

export function isValidSet(set: SetPrescription): boolean {
  const amounts = [set.weightKg, set.duration, set.distance, set.calories, set.restSeconds];
  const counts = [set.reps, set.repsMin, set.repsMax];
  return (
    [...amounts, ...counts].every((value) => Number.isFinite(value ?? 0) && (value ?? 0) >= 0) &&
    counts.every((value) => Number.isInteger(value ?? 0)) &&
    (set.repsMin ?? 0) <= (set.repsMax ?? Infinity)
  );
}

/**
 * Sends the edited rows and those already adjusted; the others keep following the plan. The day may have
 * got a note or targets for another workout since `target` was read.
 */
export function occurrenceSaveInput(
  target: WorkoutOccurrenceTarget,
  edits: OccurrenceEdits,
  latest: WorkoutOccurrenceTarget,
): WorkoutOccurrenceSaveInput {
  const dated = datedOf(target);
  const { identity, override } = isSameJson(dated, datedOf(latest)) ? latest : target;
  const rows = target.exercises
    .map(({ row }) => row)
    .filter(({ id }) => id in edits || id in dated);
  return {
    ...identity,
    exercisePrescriptions: Object.fromEntries(
      rows.map((row) => [
        row.id,
        serializePrescription(edits[row.id] ?? loadedPrescription(target, row)),
      ]),
    ),
    sourceVersions: Object.fromEntries(rows.map((row) => [row.id, row.updated_at ?? null])),
    ...(override?.updated_at && {
      expectedOverrideId: override.id,
      expectedUpdatedAt: override.updated_at,
    }),
  };
}

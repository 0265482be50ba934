import { type ExercisePrescription, parsePrescription } from '@shared/training/prescription';
import { parseRepRange } from '@shared/training/rep-range';
import type { SessionPrescriptionTarget } from '@shared/training/session-commands';
import type { SetPrescription } from '@shared/training/set-prescription';
import { repsText } from '@/features/workouts/lib/set-cells';
import { changedFields } from '@/lib/changed-fields';
import type { UnitSystem } from '@/lib/format';
import { formatInputNumber, parseInputNumber } from '@/lib/format';
import { loadScale } from './set-fields';

export interface TargetDraft {
  readonly weight: string;
  readonly reps: string;
}

/** The set whose targets are shown for the whole exercise. */
const shownSet = ({ sets }: ExercisePrescription): SetPrescription =>
  sets.find((each) => !each.isWarmup) ?? {};

export function targetDraftOf(target: SessionPrescriptionTarget, units: UnitSystem): TargetDraft {
  const set = shownSet(parsePrescription(target.exercise.prescription));
  const weight = set.weightKg ?? null;
  return {
    weight:
      weight === null
        ? ''
        : formatInputNumber(loadScale(target.loadDisplayUnit, units).toShown(weight)),
    reps: repsText(set),
  };
}

/** The typed fields over the present values of the others, after the target was changed elsewhere. */
export const rebasedDraft = (
  draft: TargetDraft,
  base: SessionPrescriptionTarget,
  latest: SessionPrescriptionTarget,
  units: UnitSystem,
): TargetDraft => ({
  ...targetDraftOf(latest, units),
  ...changedFields(draft, targetDraftOf(base, units)),
});

/**
 * The prescription with the draft in its working sets, or null for unreadable input. A set with
 * another target than the shown one, such as a lighter drop set, keeps it. An unchanged field is not
 * written: a weight shown in rounded pounds would come back as other kilograms.
 */
export function applyTargetDraft(
  target: SessionPrescriptionTarget,
  draft: TargetDraft,
  units: UnitSystem,
) {
  const loaded = targetDraftOf(target, units);
  const isChanged = (field: keyof TargetDraft) =>
    !['', loaded[field]].includes(draft[field].trim());
  const weight = isChanged('weight') ? parseInputNumber(draft.weight) : undefined;
  const range = isChanged('reps') ? parseRepRange(draft.reps) : undefined;
  if (weight === null || (weight ?? 0) < 0 || range === null) return null;
  const prescription = parsePrescription(target.exercise.prescription);
  const shown = shownSet(prescription);
  const sets = prescription.sets.map((set) =>
    set.isWarmup
      ? set
      : {
          ...set,
          ...(weight !== undefined &&
            (set.weightKg ?? null) === (shown.weightKg ?? null) && {
              weightKg: loadScale(target.loadDisplayUnit, units).toStored(weight),
            }),
          ...(range &&
            !set.isRestPause &&
            repsText(set) === repsText(shown) && {
              reps: range.reps,
              repsMin: range.min,
              repsMax: range.max,
            }),
        },
  );
  return { ...prescription, sets };
}

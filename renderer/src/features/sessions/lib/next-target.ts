import { type ExercisePrescription, parsePrescription } from '@shared/training/prescription';
import { parseRepRange } from '@shared/training/rep-range';
import type { SessionPrescriptionTarget } from '@shared/training/session-commands';
import { getSetFieldValue, setFieldUpdate } from '@shared/training/set-metrics';
import type { SetPrescription } from '@shared/training/set-prescription';
import { repsText } from '@/features/workouts/lib/set-cells';
import { changedFields } from '@/lib/changed-fields';
import type { UnitSystem } from '@/lib/format';
import { formatInputNumber, loadScale, parseInputNumber } from '@/lib/format';

export interface TargetDraft {
  readonly weight: string;
  readonly reps: string;
}

/** The set whose targets are shown for the whole exercise. */
const shownSet = ({ sets }: ExercisePrescription): SetPrescription =>
  sets.find((each) => !each.isWarmup) ?? {};

const weightOf = (set: SetPrescription) => getSetFieldValue(set, 'weight');

export function targetDraftOf(target: SessionPrescriptionTarget, units: UnitSystem): TargetDraft {
  const set = shownSet(parsePrescription(target.exercise.prescription));
  const weight = weightOf(set);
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
): TargetDraft => {
  const now = targetDraftOf(latest, units);
  const typed = { ...now, ...changedFields(draft, targetDraftOf(base, units)) };
  return latest.loadDisplayUnit === base.loadDisplayUnit ? typed : { ...typed, weight: now.weight };
};

/** Why the plan can't take a draft; the key of a sentence. */
export type TargetProblem = 'invalid' | 'noWorkingSets' | 'restPause';

/**
 * The prescription with the draft in its working sets. A set with another target than the shown one,
 * such as a lighter drop set, keeps it as long as their order stays: no warm-up outweighs the work, and
 * no pyramid begins with its heaviest set. An unchanged field is not written: a weight shown in rounded
 * pounds would come back as other kilograms.
 */
export function applyTargetDraft(
  target: SessionPrescriptionTarget,
  { weight, reps }: TargetDraft,
  units: UnitSystem,
): ExercisePrescription | TargetProblem {
  const draft = { weight: weight.trim(), reps: reps.trim() };
  const typed = changedFields(draft, targetDraftOf(target, units));
  const load = typed.weight ? parseInputNumber(typed.weight) : null;
  const range = parseRepRange(draft.reps);
  if ((typed.weight && load === null) || (load ?? 0) < 0 || !range) return 'invalid';

  const prescription = parsePrescription(target.exercise.prescription);
  const shown = shownSet(prescription);
  const takesReps = (set: SetPrescription) =>
    !set.isWarmup && !set.isRestPause && repsText(set) === repsText(shown);
  if (prescription.sets.every((set) => set.isWarmup)) return 'noWorkingSets';
  if (typed.reps !== undefined && shown.isRestPause) return 'restPause';

  const former = weightOf(shown);
  const next = load && loadScale(target.loadDisplayUnit, units).toStored(load);
  const takesWeight = (set: SetPrescription, own = weightOf(set)) =>
    // Where only the first set has a weight, the client reads it as that of the others, too.
    (!set.isWarmup && (own === former || own === null)) ||
    (next !== null && own !== null && next < own === (set.isWarmup || own <= (former ?? next)));
  return {
    ...prescription,
    sets: prescription.sets.map((set) => ({
      ...set,
      ...(typed.weight !== undefined && takesWeight(set) && setFieldUpdate('weight', next, set)),
      ...(typed.reps !== undefined &&
        takesReps(set) && { reps: range.reps, repsMin: range.min, repsMax: range.max }),
    })),
  };
}

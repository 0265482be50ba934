import { roundTo } from '../core/numbers';
import { isKilogramDenominated } from './load-units';

/** The estimated one-repetition maximum. */
export const epley1RM = (weightKg: number, reps: number): number => weightKg * (1 + reps / 30);

export interface LivePrSet {
  readonly actualReps?: number | null;
  readonly actualWeightKg?: number | null;
  readonly isWarmup?: boolean;
  readonly isDropset?: boolean;
  readonly isRestPause?: boolean;
  readonly isFailure?: boolean;
  readonly loadDisplayUnit?: string | null;
}

/** Ignores the status: the record badge lights up while the set is still being entered. */
export function liveSetE1RM(set: LivePrSet): number | null {
  if (set.isWarmup || set.isDropset || set.isRestPause || set.isFailure) return null;
  if (!isKilogramDenominated(set.loadDisplayUnit)) return null;
  const weight = set.actualWeightKg ?? 0;
  const reps = set.actualReps ?? 0;
  return weight > 0 && reps > 0 ? epley1RM(weight, reps) : null;
}

/** The first set of an exercise that was never logged is not a record. */
export function isLiveSetNewPr(set: LivePrSet, baselineE1RM: number | null | undefined): boolean {
  if (!baselineE1RM || !Number.isFinite(baselineE1RM) || baselineE1RM < 0) return false;
  // To the gram: 60 × 30 and 90 × 10 are equal on paper.
  return roundTo((liveSetE1RM(set) ?? 0) - baselineE1RM, 3) > 0;
}

/** Records on one machine form a series of their own. */
export const prBaselineKey = (
  exerciseId: string | null | undefined,
  equipmentVariantId?: string | null,
): string => `${exerciseId ?? ''}::${equipmentVariantId ?? ''}`;

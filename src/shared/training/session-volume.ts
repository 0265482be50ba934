import { roundTo } from '../core/numbers';
import { isKilogramDenominated } from './load-units';
import { normalizeStatus } from './session-status';

export interface VolumeSetRow {
  readonly status?: string | null;
  readonly is_warmup?: boolean | null;
  readonly deleted_at?: string | null;
  readonly load_display_unit?: string | null;
}

/** The server and the client app apply the same rule, so that all agree on a session's total. */
export const sessionVolumeCountsSet = (set: VolumeSetRow): boolean =>
  normalizeStatus(set.status) === 'completed' &&
  !set.is_warmup &&
  !set.deleted_at &&
  isKilogramDenominated(set.load_display_unit);

/** To the gram, so that totals that are equal on paper compare as equal. */
export const setVolume = (reps: number | null | undefined, weightKg: number | null | undefined) =>
  roundTo((reps ?? 0) * (weightKg ?? 0), 3);

export interface VolumeSet {
  readonly actualReps?: number | null;
  readonly actualWeightKg?: number | null;
  readonly status?: string | null;
  readonly isWarmup?: boolean;
  readonly volumeKg?: number | null;
  readonly loadDisplayUnit?: string | null;
}

/** In kilograms. A set's stored volume wins over its repetitions and weight. */
export function calculateTotalVolume(sets: readonly VolumeSet[]): number {
  let total = 0;
  for (const set of sets) {
    const counts = sessionVolumeCountsSet({
      // A set that is still being entered has no status, and the running tally must include it.
      status: set.status || 'completed',
      is_warmup: set.isWarmup,
      load_display_unit: set.loadDisplayUnit,
    });
    const volume = set.volumeKg ?? setVolume(set.actualReps, set.actualWeightKg);
    if (counts && Number.isFinite(volume)) total += volume;
  }
  return roundTo(total, 3);
}

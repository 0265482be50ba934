/*
 * Reads, checks and writes the mini-sets of a rest-pause set, which are stored in the set's
 * `extras` under one key. Reading validates and gives null for a bad config, while writing takes
 * the config as it is, so callers have to pass a valid one. Both functions that return a set put
 * the sum of the mini-set targets into `reps` once none of them is open.
 */
import { asRecord, isWhole, type UnknownRecord } from '../core/guards';
import type { SetPrescription } from './set-prescription';
import { type SetType, setTypeUpdate } from './set-types';

export interface RestPauseConfig {
  /** The pause between mini-sets. */
  readonly restSeconds: number;
  /** One target for each mini-set. */
  readonly targetReps: readonly (number | null)[];
}

export const REST_PAUSE_CONFIG_KEY = 'rest_pause_config';

export const REST_PAUSE_LIMITS = {
  maxRestSeconds: 600,
  minMiniSets: 2,
  maxMiniSets: 10,
  maxTotalReps: 1000,
} as const;

export const defaultRestPauseConfig = (): RestPauseConfig => ({
  restSeconds: 20,
  targetReps: [null, null, null],
});

/**
 * An open target adds 0, so the sum is the full total only if no target is null.
 */
const totalReps = (targets: RestPauseConfig['targetReps']) =>
  targets.reduce<number>((sum, target) => sum + (target ?? 0), 0);

/**
 * The limit on repetitions holds for the sum, too: ten mini-sets of 100 pass with 1000, but
 * raising one to 101 fails.
 */
export function isRestPauseConfig(config: unknown): config is RestPauseConfig {
  const { restSeconds, targetReps } = asRecord(config);
  const { maxRestSeconds, minMiniSets, maxMiniSets, maxTotalReps } = REST_PAUSE_LIMITS;
  return (
    isWhole(restSeconds, 1, maxRestSeconds) &&
    Array.isArray(targetReps) &&
    targetReps.length >= minMiniSets &&
    targetReps.length <= maxMiniSets &&
    targetReps.every((target) => target === null || isWhole(target, 1, maxTotalReps)) &&
    totalReps(targetReps) <= maxTotalReps
  );
}

const storedConfig = (set: SetPrescription) => asRecord(set.extras?.[REST_PAUSE_CONFIG_KEY]);

export function readRestPauseConfig(set: SetPrescription): RestPauseConfig | null {
  const stored = storedConfig(set);
  const config = { restSeconds: stored.rest_seconds, targetReps: stored.target_reps };
  return isRestPauseConfig(config) ? config : null;
}

/** What the mini-sets of a rest-pause set ask for together; null while one of them is open. */
export function miniSetReps(set: SetPrescription): number | null {
  const config = set.isRestPause ? readRestPauseConfig(set) : null;
  return config && !config.targetReps.includes(null) ? totalReps(config.targetReps) : null;
}

/**
 * Old values are spread first, so other extras and unknown keys within the stored config survive
 * an edit.
 */
export const restPauseExtras = (set: SetPrescription, config: RestPauseConfig): UnknownRecord => ({
  ...set.extras,
  [REST_PAUSE_CONFIG_KEY]: {
    ...storedConfig(set),
    rest_seconds: config.restSeconds,
    target_reps: [...config.targetReps],
  },
});

/** Mini-sets may have been set up before the set was of another type for a while. */
export function withSetType(set: SetPrescription, type: SetType): SetPrescription {
  // The type has to change before the mini-sets are read, since `miniSetReps` looks at
  // `isRestPause` of the set it is given. Stored targets of 8, 4 and 3 then give 15 `reps` and
  // clear the range.
  const typed = { ...set, ...setTypeUpdate(type) };
  const reps = miniSetReps(typed);
  return reps === null ? typed : { ...typed, reps, repsMin: null, repsMax: null };
}

/** The targets of the mini-sets replace the set's own target or range. */
export const applyRestPauseConfig = (
  set: SetPrescription,
  config: RestPauseConfig,
): SetPrescription => ({
  ...set,
  ...setTypeUpdate('rest_pause'),
  reps: config.targetReps.includes(null) ? null : totalReps(config.targetReps),
  repsMin: null,
  repsMax: null,
  extras: restPauseExtras(set, config),
});

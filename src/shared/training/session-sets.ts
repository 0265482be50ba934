import type { ExercisePrescription } from './prescription';
import type { SetPrescription } from './set-prescription';
import type { SetType } from './set-types';

/** A set to failure is a success. The danger tone is kept for sets that went wrong. */
export const SET_TYPE_BADGE_VARIANT = {
  warmup: 'info',
  amrap: 'accent',
  dropset: 'warning',
  rest_pause: 'warning',
  failure: 'secondary',
} as const satisfies Record<Exclude<SetType, 'normal'>, string>;

/** Logged sets are linked to planned ones by position, counted from 1. */
export const planSetForSetNumber = (
  prescription: ExercisePrescription | null | undefined,
  setNumber: number,
): SetPrescription | null => prescription?.sets[setNumber - 1] ?? null;

export const sessionSetTypeUpdate = (type: SetType) => ({
  is_warmup: type === 'warmup',
  is_amrap: type === 'amrap',
  is_dropset: type === 'dropset',
  is_rest_pause: type === 'rest_pause',
  is_failure: type === 'failure',
});

/** Null rather than an empty string, which the apps would draw as an empty note. */
export const sessionSetNotesUpdate = (raw: string | null | undefined) => ({
  notes: raw?.trim() || null,
});

export const isVideoRequested = (
  planSet: SetPrescription | null | undefined,
  videoMediaId: string | null | undefined,
): boolean => planSet?.videoRequired === true && !videoMediaId;

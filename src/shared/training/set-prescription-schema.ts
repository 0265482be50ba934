import { z } from 'zod';
import { RPE_BOUNDS } from './metric-fields';

const amount = z.number().min(0).nullish();
const count = z.int().min(0).nullish();
const flag = z.boolean().optional();

/** Validates one set in a form. Loose, so that what the form doesn't edit survives. */
export const setPrescriptionSchema = z.looseObject({
  reps: count,
  repsMin: count,
  repsMax: count,
  weightKg: z.number().nullish(),
  restSeconds: amount,
  expectedRPE: z.number().min(RPE_BOUNDS.min).max(RPE_BOUNDS.max).nullish(),
  tempoDown: count,
  pauseBottom: count,
  tempoUp: count,
  pauseTop: count,
  duration: amount,
  distance: amount,
  calories: amount,
  notes: z.string().optional(),
  isWarmup: flag,
  isAmrap: flag,
  isDropset: flag,
  isFailure: flag,
  isRestPause: flag,
  videoRequired: flag,
});

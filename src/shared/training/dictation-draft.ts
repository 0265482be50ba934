/** The draft that the server makes of a spoken or typed plan. */

import { z } from 'zod';

/**
 * A missing key and an explicit null both become null, so readers of a parsed draft never meet
 * undefined here.
 */
const text = z.string().nullable().default(null);
const amount = z.number().nullable().default(null);
const flag = z.boolean().default(false);

const setSchema = z.object({
  reps: amount,
  reps_min: amount,
  reps_max: amount,
  weight_kg: amount,
  rest_seconds: amount,
  duration_seconds: amount,
  distance_m: amount,
  expected_rpe: amount,
  is_warmup: flag,
  is_amrap: flag,
});

const candidateSchema = z.object({
  exercise_id: z.string(),
  name: z.string(),
  band: z.enum(['exact', 'prefix', 'word', 'weak', 'meta', 'none']),
});

/**
 * An activity without a type is refused here, as the field itself may be null for exercises. The
 * path and message make it read like any other missing string, for instance
 * "plan.days[0].entries[0].activity_type: expected string".
 */
const entrySchema = z
  .object({
    id: z.string(),
    kind: z.enum(['exercise', 'activity']),
    spoken_name: z.string(),
    source_text: z.string(),
    resolution: z.object({
      status: z.enum(['matched', 'ambiguous', 'unmatched']),
      exercise_id: text,
      candidates: z.array(candidateSchema),
    }),
    activity_type: text,
    sets: z.array(setSchema),
    notes: text,
  })
  .refine((entry) => entry.kind !== 'activity' || entry.activity_type !== null, {
    path: ['activity_type'],
    message: 'expected string',
  });

const daySchema = z.object({
  id: z.string(),
  existing_day_id: text,
  name: text,
  rrule: text,
  entries: z.array(entrySchema),
});

const planSchema = z.object({
  name: text,
  description: text,
  sequential: flag,
  days: z.array(daySchema),
});

/**
 * An absent provider is parsed as an empty object, so the inner defaults still fill both names
 * with empty text. A plain default would skip that parsing and return the object without them.
 */
const draftSchema = z.object({
  draft_id: z.string().default(''),
  transcript: z.string(),
  language: z.string(),
  provider: z
    .object({ transcriber: z.string().default(''), structurer: z.string().default('') })
    .prefault({}),
  plan: planSchema,
  warnings: z
    .array(z.object({ code: z.string(), message: z.string(), text: z.string() }))
    .default([]),
});

/**
 * These are the types after parsing: fields with a default are present, not optional.
 */
export type PlanDictationSetSpec = z.output<typeof setSchema>;
export type DictationCandidate = z.output<typeof candidateSchema>;
export type DictationEntry = z.output<typeof entrySchema>;
export type DictationDay = z.output<typeof daySchema>;
export type DictationPlan = z.output<typeof planSchema>;
export type DictationDraft = z.output<typeof draftSchema>;

export type PlanDictationTarget = 'workout_template' | 'workout_plan';

export interface PlanDictationExistingDay {
  readonly id: string;
  readonly name: string;
}

export interface DictationRequest {
  readonly text?: string;
  readonly audio?: { readonly data_base64: string; readonly mime: string };
  readonly language: 'de' | 'en';
  readonly target: PlanDictationTarget;
  readonly mode: 'create' | 'append';
  readonly existing_days?: readonly PlanDictationExistingDay[];
}

/**
 * Base64 takes four characters for three bytes, so a recording of this size fills about 7 million
 * characters of data_base64.
 */
export const PLAN_DICTATION_MAX_AUDIO_BYTES = 5 * 1024 * 1024;

/** Names the field alone: what was dictated must not reach a log. */
export class PlanDictationWireError extends Error {
  override readonly name = 'PlanDictationWireError';

  constructor(
    readonly path: string,
    expectation: string,
  ) {
    super(`${path}: ${expectation}`);
  }
}

/**
 * Returns the draft with its defaults filled in, or throws for the first issue alone, however many
 * there are.
 */
export function parsePlanDictationDraft(raw: unknown): DictationDraft {
  const { data, error } = draftSchema.safeParse(raw);
  if (data) return data;
  const [issue] = error.issues;
  // A wrong type is put in words of its own, such as "expected string"; other issues keep their
  // message from the schema.
  const expectation =
    issue?.code === 'invalid_type' ? `expected ${issue.expected}` : issue?.message;
  // If the draft as a whole is no object, the path is empty and the message starts with the colon.
  throw new PlanDictationWireError(z.core.toDotPath(issue?.path ?? []), expectation ?? 'invalid');
}

/** Exactly the server's fields, at every level. */
export const serializeDictationPlan = (plan: DictationPlan): DictationPlan =>
  planSchema.parse(plan);

/** A program as a trainer writes it in the studio. Keys that aren't named here are carried along. */

import { z } from 'zod';
import { orNull, textOrEmpty } from '../core/lenient';

/** Each is also the set field that carries it in a compiled prescription. */
export const PROGRAM_STUDIO_METRICS = [
  'reps',
  'weight_kg',
  'expected_rpe',
  'duration_seconds',
  'distance_m',
  'pace',
  'hr_zone',
  'power',
  'rest_seconds',
] as const;

export type StudioMetric = (typeof PROGRAM_STUDIO_METRICS)[number];

export const STUDIO_REFERENCE_UNITS = [
  'kg',
  's',
  'm',
  's/km',
  'W',
  'count',
  'rpe',
  'zone',
] as const;

export const MAX_BLOCK_REPEAT = 52;

const optionalText = orNull(z.string().optional());
const optionalNumber = orNull(z.number().optional());
const setCount = z.int().min(0).max(1000);
const listOf = <T extends z.ZodType>(item: T) => orNull(z.array(item).default([]));

const target = z.looseObject({
  mode: z.enum(['fixed', 'reference']),
  /** The metric's value, or the fraction of the reference. */
  value: z.number(),
  reference_key: optionalText,
  /** "down" or "up"; to the nearest otherwise. */
  rounding: optionalText,
  round_to: optionalNumber,
  /** With "percent" the increment is a fraction of the starting value; otherwise in the metric's unit. */
  increment_mode: optionalText,
  weekly_increment: optionalNumber,
});

const targets = orNull(z.partialRecord(z.enum(PROGRAM_STUDIO_METRICS), target).default({}));

const entry = z.looseObject({
  id: z.string(),
  /** Shared by the positions in different weeks that continue one exercise. */
  track_id: z.string(),
  label: textOrEmpty,
  sets: setCount,
  notes: optionalText,
  exercise_id: optionalText,
  activity_type: optionalText,
  targets,
});

const session = z.looseObject({
  id: z.string(),
  name: textOrEmpty,
  day: z.int().min(0).max(6),
  entries: listOf(entry),
});

const week = z.looseObject({
  name: textOrEmpty,
  deload: orNull(z.boolean().optional()),
  sessions: listOf(session),
});

const block = z.looseObject({
  id: z.string(),
  name: textOrEmpty,
  repeat: z.int().min(1).max(MAX_BLOCK_REPEAT),
  weeks: listOf(week),
});

const reference = z.looseObject({
  key: z.string(),
  label: textOrEmpty,
  unit: z.enum(STUDIO_REFERENCE_UNITS),
  example_value: z.number(),
});

/** Proposes to raise a reference by `increment` once the test entry reaches `target_reps`. */
const rule = z.looseObject({
  id: z.string(),
  metric: optionalText,
  reference_key: optionalText,
  test_entry_id: optionalText,
  increment: optionalNumber,
  target_reps: optionalNumber,
  rpe_target: optionalNumber,
  bands: orNull(z.array(z.looseObject({ max_reps: optionalNumber })).optional()),
});

const exception = z.looseObject({
  /** From 1, over the whole expanded program. */
  week: z.int(),
  session_id: z.string(),
  entry_id: z.string(),
  sets: orNull(setCount.optional()),
  targets,
  rule_id: optionalText,
  manual_targets: orNull(z.array(z.string()).optional()),
});

export const studioSourceSchema = z.looseObject({
  id: z.string(),
  name: textOrEmpty,
  schema_version: z.literal(1),
  references: listOf(reference),
  blocks: listOf(block),
  rules: listOf(rule),
  exceptions: listOf(exception),
});

export type StudioSource = z.infer<typeof studioSourceSchema>;
export type StudioReference = z.infer<typeof reference>;
export type StudioBlock = z.infer<typeof block>;
export type StudioWeek = z.infer<typeof week>;
export type StudioSession = z.infer<typeof session>;
export type StudioEntry = z.infer<typeof entry>;
export type StudioTarget = z.infer<typeof target>;
export type StudioRule = z.infer<typeof rule>;
export type StudioException = z.infer<typeof exception>;

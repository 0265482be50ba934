/*
 * Defines what the exercise form may hold and how a stored row becomes form values. The schema
 * trims, fills in defaults and refuses with the fixed texts of `FORM_MESSAGES`, which serve as
 * identifiers: the code that shows a problem finds the translation key by comparing the message.
 * `exerciseFormOf` goes the other way, from row to form, and replaces missing or unlisted choices
 * with the empty text that `choice` accepts.
 */
import { asRecord, isText } from '@shared/core/guards';
import { jsonList, jsonRecord } from '@shared/core/json-column';
import { parseMediaRefs, parseStringArray } from '@shared/exercises/exercise-columns';
import { type ExerciseRow, toExerciseListItem } from '@shared/exercises/list-item';
import { MUSCLE_ROLES } from '@shared/training/muscle-roles';
import { z } from 'zod';

export const MAX_NAME_LENGTH = 200;
export const DIFFICULTY_LEVELS = ['beginner', 'intermediate', 'advanced'] as const;
export const SPOTTER_NEEDS = ['none', 'optional', 'recommended', 'required'] as const;

/** The schema's messages, by the key of their translation. */
export const FORM_MESSAGES = {
  nameRequired: 'Name is required',
  nameTooLong: 'Name too long',
  descriptionTooLong: 'Description too long',
  instructionsTooLong: 'Instructions too long',
  mediaSourceRequired: 'Must provide a URL or uploaded file',
  muscleNameRequired: 'Muscle name is required',
  tooLong: 'Text too long',
  tooMany: 'Too many entries',
} as const;

const text = (max: number, message: string = FORM_MESSAGES.tooLong) =>
  z.string().max(max, message).default('');

/**
 * Entries are trimmed and blank ones dropped before the limits apply: 21 tags of which one is
 * blank pass a limit of 20.
 */
const texts = (count: number, length: number) =>
  z
    .array(z.string())
    .transform((list) => list.map((entry) => entry.trim()).filter(Boolean))
    .refine((list) => list.length <= count, FORM_MESSAGES.tooMany)
    .refine((list) => list.every((entry) => entry.length <= length), FORM_MESSAGES.tooLong)
    .default([]);

/** A select without a choice has the empty text. */
const choice = <const Values extends readonly [string, ...string[]]>(values: Values) =>
  z.enum(values).or(z.literal('')).default('');

/**
 * `intensity` may be missing; the payload then writes the percentage that belongs to the role.
 */
const engagement = z.object({
  muscleId: z.string().min(1),
  muscleName: z.string().trim().min(1, FORM_MESSAGES.muscleNameRequired),
  role: z.enum(MUSCLE_ROLES),
  intensity: z.number().min(0).max(100).optional(),
});

/**
 * A medium needs an upload or an address that starts with `http`. The refusal is attached to
 * `url`, so it appears at that field and not at the row as a whole.
 */
const mediaRef = z
  .object({
    type: z.enum(['image', 'video', 'youtube']),
    url: z.string().trim().default(''),
    label: z.string().max(100, FORM_MESSAGES.tooLong).optional(),
    mediaId: z.string().optional(),
    thumbnailUrl: z.string().optional(),
    /** Tells the rows of the form apart. */
    key: z.number().optional(),
    /** The entry as it was loaded. Another application may keep more in it than this form shows. */
    stored: z.record(z.string(), z.unknown()).optional(),
  })
  .refine(({ mediaId, url }) => mediaId || url.startsWith('http'), {
    path: ['url'],
    message: FORM_MESSAGES.mediaSourceRequired,
  });

/**
 * The name is trimmed before its length is checked, so a name of spaces counts as missing.
 * `prefault` sends the empty object of the cues through their own schema, which fills in each
 * inner default; a plain `default` would return it unparsed, without the lists.
 */
export const exerciseFormSchema = z.object({
  name: z
    .string()
    .trim()
    .min(1, FORM_MESSAGES.nameRequired)
    .max(MAX_NAME_LENGTH, FORM_MESSAGES.nameTooLong),
  description: text(2000, FORM_MESSAGES.descriptionTooLong),
  instructions: text(5000, FORM_MESSAGES.instructionsTooLong),
  difficulty: choice(DIFFICULTY_LEVELS),
  tags: texts(20, 50),
  muscleEngagements: z.array(engagement).default([]),
  mediaRefs: z.array(mediaRef).default([]),
  categories: z.array(z.string()).default([]),
  movementPattern: z.string().default(''),
  modality: z.string().default(''),
  coachingCues: z
    .object({
      formCues: texts(10, 120),
      commonMistakes: texts(10, 120),
      safetyNotes: texts(10, 120),
      breathing: text(280),
      tempo: text(40),
    })
    .prefault({}),
  needsSpotter: choice(SPOTTER_NEEDS),
  isUnilateral: z.boolean().default(false),
  tracksSides: z.boolean().default(false),
});

/**
 * The type after parsing: fields with a default are present here even where the input may leave
 * them out.
 */
export type ExerciseFormData = z.output<typeof exerciseFormSchema>;
export type FormMediaRef = ExerciseFormData['mediaRefs'][number];

/**
 * An `expert` exercise opens as `advanced`, and is written back as that when the form is saved.
 * Any other unlisted value becomes the empty choice.
 */
export const normalizeDifficulty = (stored: unknown) =>
  stored === 'expert' ? 'advanced' : (DIFFICULTY_LEVELS.find((level) => level === stored) ?? '');

/** Starts from the stored texts, never from their translations. */
export function exerciseFormOf(row: ExerciseRow): ExerciseFormData {
  const item = toExerciseListItem(row);
  const cues = jsonRecord(row.j_coaching_cues);
  // Media entries are parsed one at a time so that each reference keeps its own raw entry in
  // `stored` and its position in the column as `key`. Parsed as one list, a skipped entry would
  // shift the rest, and references would be paired with the wrong raw data.
  return {
    name: item.name,
    description: item.description ?? '',
    instructions: item.instructions ?? '',
    difficulty: normalizeDifficulty(item.difficulty),
    tags: [...item.tags],
    muscleEngagements: item.muscleEngagements.map(({ declaredRole: _, ...entry }) => entry),
    mediaRefs: jsonList(row.j_media_refs).flatMap((entry, index) =>
      parseMediaRefs([entry]).map((ref) => ({
        ...ref,
        key: index,
        // A reference without an address is read with its media id in that place.
        url: ref.url === ref.mediaId ? '' : ref.url,
        stored: asRecord(entry),
      })),
    ),
    categories: [...item.categories],
    movementPattern: item.movementPattern ?? '',
    modality: item.modality ?? '',
    coachingCues: {
      formCues: parseStringArray(cues.form_cues),
      commonMistakes: parseStringArray(cues.common_mistakes),
      safetyNotes: parseStringArray(cues.safety_notes),
      breathing: isText(cues.breathing) ? cues.breathing : '',
      tempo: isText(cues.tempo) ? cues.tempo : '',
    },
    needsSpotter: SPOTTER_NEEDS.find((need) => need === row.needs_spotter) ?? '',
    isUnilateral: row.is_unilateral === true,
    tracksSides: row.tracks_sides === true,
  };
}

/**
 * A row with nothing but an id runs through the same fallbacks as a loaded one, so a new form has
 * the same shape as an edited one.
 */
export const EMPTY_EXERCISE_FORM = exerciseFormOf({ id: '' });
